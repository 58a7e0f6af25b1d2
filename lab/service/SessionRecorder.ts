// Writes the sessions that the signalling server brings about into the service's history.
import { randomUUID } from 'node:crypto';
import type { Identity } from '../identity.ts';
import type { SessionWitness } from '../signalling/RequestDesk.ts';
import type { RemoteSession } from './records.ts';
import type { World } from './World.ts';

type Held = {
  viewerId: string;
  record: RemoteSession;
  /** Those of its two ends that have no line to the signalling server. */
  away: Set<string>;
};

export class SessionRecorder implements SessionWitness {
  readonly #world: World;
  #held: Held[] = [];

  constructor(world: World) {
    this.#world = world;
  }

  began(viewerId: string, deviceId: string, viewer: Identity | undefined): void {
    // A viewer that connects anew without having been away goes on with its session.
    if (this.#find(viewerId, deviceId)?.record.endedAt === null) return;
    const record: RemoteSession = {
      id: randomUUID(),
      machineClientId: deviceId,
      viewerAccountId: viewer && 'accountId' in viewer ? viewer.accountId : null,
      viewerEmail: viewer && 'email' in viewer ? viewer.email : null,
      viewerDeviceId: viewerId.match(/\d{9}$/)?.[0] ?? null,
      startedAt: this.#world.clock.now(),
      endedAt: null,
      reason: null,
    };
    this.#forget(viewerId, deviceId);
    this.#world.remoteSessions.push(record);
    this.#held.push({ viewerId, record, away: new Set() });
  }

  ended(viewerId: string, deviceId: string, reason: string | null): void {
    const held = this.#find(viewerId, deviceId);
    // With both ends back, the session had outlasted the gap in which it was taken for lost.
    if (held?.away.size === 0) this.#close(held.record, reason);
    this.#forget(viewerId, deviceId);
  }

  notePresence(clientId: string, isOnline: boolean): void {
    for (const { viewerId, record, away } of this.#held) {
      if (clientId !== viewerId && clientId !== record.machineClientId) continue;
      if (isOnline) away.delete(clientId);
      else away.add(clientId);
      if (isOnline || record.endedAt !== null) continue;
      this.#close(record, clientId === viewerId ? 'viewer_disconnect' : 'host_offline');
    }
  }

  #close(record: RemoteSession, reason: string | null): void {
    Object.assign(record, { endedAt: this.#world.clock.now(), reason });
  }

  #find(viewerId: string, deviceId: string): Held | undefined {
    return this.#held.find(
      (held) => held.viewerId === viewerId && held.record.machineClientId === deviceId,
    );
  }

  #forget(viewerId: string, deviceId: string): void {
    const gone = this.#find(viewerId, deviceId);
    this.#held = this.#held.filter((held) => held !== gone);
  }
}
