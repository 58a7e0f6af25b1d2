// Who was in, or was accepted, a moment ago. A viewer lets its old connection go before it asks for a
// new one, so whoever comes back at once would otherwise be a stranger.
import type { ConnectionRequest } from '../admission/admissionRules';
import type { Posture } from './peerMessages';

const REMEMBERED_MS = 10_000;

type Acquaintance = {
  /** The user let this viewer in by hand. */
  attended: boolean;
  posture?: Posture;
};

type Person = Pick<ConnectionRequest, 'viewerId' | 'hostId'>;

export class Acquaintances {
  readonly #met = new Map<string, Acquaintance & { at: number }>();

  /** Without an account nobody can be told from another. */
  remember({ viewerId, hostId }: Person, acquaintance: Acquaintance): void {
    for (const [key, { at }] of this.#met) if (!isFresh(at)) this.#met.delete(key);
    if (hostId) this.#met.set(keyOf(viewerId, hostId), { ...acquaintance, at: Date.now() });
  }

  recall({ viewerId, hostId }: Person): Acquaintance | undefined {
    const met = hostId ? this.#met.get(keyOf(viewerId, hostId)) : undefined;
    return met && isFresh(met.at) ? met : undefined;
  }

  forget({ viewerId, hostId }: Person): void {
    if (hostId) this.#met.delete(keyOf(viewerId, hostId));
  }

  forgetAll(): void {
    this.#met.clear();
  }
}

const isFresh = (at: number) => Math.abs(Date.now() - at) < REMEMBERED_MS;
const keyOf = (viewerId: string, account: string) => JSON.stringify([viewerId, account]);
