// Who was in, or was accepted, a moment ago. A viewer lets its old connection go before it asks for a
// new one, so whoever comes back at once would otherwise be a stranger.
import { type ConnectionRequest, nameOfPerson } from '../admission/admissionRules';
import type { Posture } from './peerMessages';

const REMEMBERED_MS = 10_000;

type Acquaintance = {
  /** The user let this viewer in by hand. */
  attended: boolean;
  posture?: Posture;
};

type Person = Pick<ConnectionRequest, 'viewerId' | 'hostId'>;

export class Acquaintances {
  readonly #met = new Map<string, Acquaintance & { account: string; at: number }>();

  /** Without an account nobody can be told from another. */
  remember({ viewerId, hostId }: Person, acquaintance: Acquaintance): void {
    for (const [name, { at }] of this.#met) if (!isFresh(at)) this.#met.delete(name);
    if (!hostId) return;
    const met = { ...acquaintance, account: hostId, at: Date.now() };
    this.#met.set(nameOfPerson(viewerId, hostId), met);
  }

  recall({ viewerId, hostId }: Person): Acquaintance | undefined {
    const met = hostId ? this.#met.get(nameOfPerson(viewerId, hostId)) : undefined;
    return met && isFresh(met.at) ? met : undefined;
  }

  forget({ viewerId, hostId }: Person): void {
    this.#met.delete(nameOfPerson(viewerId, hostId));
  }

  /** On whichever device. */
  forgetAccount(wanted: string | undefined): void {
    for (const [name, { account }] of this.#met) if (account === wanted) this.#met.delete(name);
  }

  forgetAll(): void {
    this.#met.clear();
  }
}

const isFresh = (at: number) => Math.abs(Date.now() - at) < REMEMBERED_MS;
