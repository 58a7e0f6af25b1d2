// Who is connected under which client ID, who watches whom, and who is being controlled.
import type { Identity } from '../identity.ts';
import { accountOf, judgeRegistration, type RegistrationVerdict } from './registrationRules.ts';

export interface Connection {
  readonly identity: Identity;
  /** The same for all lines of one phone or computer, and known before they are let in. */
  readonly device: string;
  /** Names this line alone: what its other end says reaches viewers under this name. */
  readonly line: string;
  /** The ID under which this connection is reached, once it has registered one. */
  clientId: string | null;
  /** The ID that it asked for while another account had it. */
  waitsFor?: string;
  tell(event: string, payload?: unknown): void;
  /** Breaks the line as a lost network would: the other end comes back by itself. */
  cut(): void;
  /** Sends the other end away: it comes back only if it decides to. */
  kick(): void;
  /** Whether the token with which it came in is still good. */
  isEntitled(): boolean;
}

export type PresenceListener = (clientId: string, online: boolean) => void;

export class Directory {
  readonly #ownerOf: (clientId: string) => string | null;
  readonly #registered = new Map<string, Connection>();
  readonly #watchers = new Map<string, Set<Connection>>();
  readonly #controlled = new Set<string>();
  readonly #listeners = new Set<PresenceListener>();

  constructor(ownerOf: (clientId: string) => string | null) {
    this.#ownerOf = ownerOf;
  }

  register(connection: Connection, clientId: string): RegistrationVerdict {
    const held = this.#registered.get(clientId);
    const owner = this.#ownerOf(clientId) ?? (held ? accountOf(held.identity) : null);
    const verdict = judgeRegistration(connection.identity, clientId, owner);
    connection.waitsFor = verdict === 'owned' ? clientId : undefined;
    if (verdict !== 'accepted') return verdict;

    if (connection.clientId !== clientId) this.forget(connection);
    connection.clientId = clientId;
    this.#registered.set(clientId, connection);
    if (held && held !== connection) {
      held.clientId = null;
      this.#tellWatchers(clientId, 'host:superseded');
    }
    if (!held) this.#report(clientId, true);
    return verdict;
  }

  /** The connection's end, or its change to another ID. */
  forget(connection: Connection): void {
    const { clientId } = connection;
    connection.clientId = null;
    if (clientId === null || this.#registered.get(clientId) !== connection) return;
    this.#registered.delete(clientId);
    this.#controlled.delete(clientId);
    this.#tellWatchers(clientId, 'client:offline');
    this.#report(clientId, false);
  }

  find(clientId: string): Connection | undefined {
    return this.#registered.get(clientId);
  }

  /** Waits for a client whose line is down. */
  untilOnline(clientId: string): Promise<void> {
    if (this.find(clientId)) return Promise.resolve();
    return new Promise((resolve) => {
      const stop = this.onPresence((who, online) => {
        if (who !== clientId || !online) return;
        stop();
        resolve();
      });
    });
  }

  watch(connection: Connection, clientId: string): void {
    const watchers = this.#watchers.get(clientId) ?? new Set();
    this.#watchers.set(clientId, watchers.add(connection));
  }

  unwatch(connection: Connection, clientId: string): void {
    this.#watchers.get(clientId)?.delete(connection);
  }

  unwatchAll(connection: Connection): void {
    for (const watchers of this.#watchers.values()) watchers.delete(connection);
  }

  setControlled(clientId: string, controlled: boolean): void {
    if (controlled) this.#controlled.add(clientId);
    else this.#controlled.delete(clientId);
  }

  isControlled(clientId: string): boolean {
    return this.#controlled.has(clientId);
  }

  /** Calls the listener at every coming and going; gives the function that ends it. */
  onPresence(listener: PresenceListener): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #tellWatchers(clientId: string, event: string): void {
    for (const watcher of this.#watchers.get(clientId) ?? []) watcher.tell(event, { clientId });
  }

  #report(clientId: string, online: boolean): void {
    for (const listener of this.#listeners) listener(clientId, online);
  }
}
