// The lab's signalling server: brings viewers and hosts together until they talk to each other
// directly. Attach it to the HTTP server of the lab's service.
import type { Server as HttpServer, IncomingMessage } from 'node:http';
import { Server, type Socket } from 'socket.io';
import { asBoolean, asObject, asText } from '../src/common/json.ts';
import type { Identify, Identity } from './identity.ts';
import { type Connection, Directory, type PresenceListener } from './signalling/Directory.ts';
import { EventLog } from './signalling/EventLog.ts';
import { RequestDesk } from './signalling/RequestDesk.ts';

export interface SignallingOptions {
  /** The account that a device's client ID belongs to; null when it is nobody's yet. */
  ownerOf?: (clientId: string) => string | null;
  /** The organisation whose branding a host's prompt may show for this account. */
  organisationOf?: (accountId: string) => string | null;
}

type Handler = (from: Connection, payload: unknown) => void;

export class Signalling {
  /** Everything that passed through, in order. */
  readonly log = new EventLog();
  /** Connection requests, and what a test can do to them. */
  readonly requests: RequestDesk;
  readonly #directory: Directory;
  readonly #io: Server;
  /** Until when a device, or the app as a whole (''), finds no way in. */
  readonly #cutUntil = new Map<string, number>();
  readonly #handlers: Record<string, Handler>;

  constructor(server: HttpServer, identify: Identify, options: SignallingOptions) {
    this.#directory = new Directory(options.ownerOf ?? (() => null));
    this.requests = new RequestDesk(this.#directory, {
      identify,
      organisationOf: options.organisationOf,
    });
    const { requests } = this;
    this.#handlers = {
      'client:register': (from, payload) => this.#register(from, payload),
      'presence:subscribe': (from, payload) => this.#directory.watch(from, idIn(payload)),
      'presence:unsubscribe': (from, payload) => this.#directory.unwatch(from, idIn(payload)),
      ping: (from) => {
        // A phone whose ID has been set free hears of it here.
        if (from.waitsFor) this.#directory.register(from, from.waitsFor);
        from.tell('pong', { registered: from.clientId !== null });
      },
      'host:controlled': (from, payload) => this.#setControlled(from, payload),
      'connection:request': (from, payload) => requests.request(from, payload),
      'connection:offer-refreshed': (from, payload) => requests.freshOffer(from, payload),
      'sdp:offer': (from, payload) => requests.offer(from, payload),
      'sdp:answer': (from, payload) => requests.answer(from, payload),
      'connection:response': (from, payload) => requests.response(from, payload),
      'capture:reauth': (from, payload) => requests.captureAgain(from, payload),
      'ice:candidate': (from, payload) => requests.candidate(from, payload),
      'session:end': (from, payload) => requests.end(from, payload),
    };

    this.#io = new Server(server, {
      transports: ['websocket'],
      serveClient: false,
      allowRequest: (request, decide) => decide(null, !this.#isCut(nameOf(request))),
    });
    const namespace = this.#io.of('/signaling');
    namespace.use((socket, next) => {
      const identity = identify(asText(asObject(socket.handshake.auth)?.token) ?? '');
      socket.data.identity = identity;
      next(identity ? undefined : new Error('unauthorized'));
    });
    namespace.on('connection', (socket) => this.#welcome(socket, socket.data.identity));
  }

  isOnline(clientId: string): boolean {
    return this.#directory.find(clientId) !== undefined;
  }

  /** Whether a device said that somebody controls it right now. */
  isControlled(clientId: string): boolean {
    return this.#directory.isControlled(clientId);
  }

  /** Calls the listener at every coming and going; gives the function that ends it. */
  onPresence(listener: PresenceListener): () => void {
    return this.#directory.onPresence(listener);
  }

  /** Tells everybody whose identity matches that the service signed them out. */
  revoke(matches: (identity: Identity) => boolean): void {
    for (const connection of this.#directory.all()) {
      if (matches(connection.identity)) connection.tell('session:revoked');
    }
  }

  /** Takes a device off the network for a while; it comes back by itself. */
  cut(clientId: string, milliseconds: number): void {
    const connection = this.#directory.find(clientId);
    if (!connection) return;
    this.#cutUntil.set(connection.name, Date.now() + milliseconds);
    connection.cut();
  }

  async close(): Promise<void> {
    await this.#io.close();
  }

  #welcome(socket: Socket, identity: Identity): void {
    const { log } = this;
    const connection: Connection = {
      identity,
      name: nameOf(socket.request),
      clientId: null,
      tell(event, payload) {
        log.add('server', this.clientId ?? 'unregistered', event, payload);
        socket.emit(event, ...(payload === undefined ? [] : [payload]));
      },
      cut: () => socket.conn.close(),
    };
    socket.onAny((event: string, payload: unknown) => {
      const claimed = event === 'client:register' ? idIn(payload) : 'unregistered';
      log.add(connection.clientId ?? claimed, 'server', event, payload);
      this.#handlers[event]?.(connection, payload);
    });
    socket.on('disconnect', () => {
      this.#directory.unwatchAll(connection);
      this.#directory.forget(connection);
    });
  }

  #register(connection: Connection, payload: unknown): void {
    const clientId = idIn(payload);
    const verdict = this.#directory.register(connection, clientId);
    if (verdict === 'accepted') connection.tell('client:registered', { clientId });
    else if (verdict === 'owned') {
      connection.tell('error', { code: 'host_id_owned', message: 'Another account has this ID' });
    } else connection.tell('error', { code: 'invalid_id', message: 'Invalid clientId' });
  }

  #setControlled({ clientId }: Connection, payload: unknown): void {
    if (clientId === null) return;
    this.#directory.setControlled(clientId, asBoolean(asObject(payload)?.active) === true);
  }

  #isCut(name: string): boolean {
    return (this.#cutUntil.get(name) ?? 0) > Date.now();
  }
}

export function attachSignalling(
  server: HttpServer,
  identify: Identify,
  options: SignallingOptions = {},
): Signalling {
  return new Signalling(server, identify, options);
}

const idIn = (payload: unknown) => asText(asObject(payload)?.clientId) ?? '';

/**
 * The lab's computers say who they are when they knock. The app's connections do so only once they
 * are in, so they share one name.
 */
function nameOf(request: IncomingMessage): string {
  return new URL(request.url ?? '', 'http://lab').searchParams.get('device') ?? 'app';
}
