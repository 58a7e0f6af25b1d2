// The lab's signalling server: brings viewers and hosts together until they talk to each other
// directly. Attach it to the HTTP server of the lab's service.
import type { Server as HttpServer } from 'node:http';
import { Server, type Socket } from 'socket.io';
import { asBoolean, asObject, asText } from '../src/common/json.ts';
import { Habits } from './Habits.ts';
import type { Identify, Identity } from './identity.ts';
import { Cable } from './signalling/Cable.ts';
import { type Connection, Directory, type PresenceListener } from './signalling/Directory.ts';
import { EventLog } from './signalling/EventLog.ts';
import { RequestDesk, type RequestDeskOptions } from './signalling/RequestDesk.ts';
import { isViewerId } from './signalling/registrationRules.ts';
import { withoutAliases, wordingsOf } from './signalling/wording.ts';
import { deviceOf } from './web/devices.ts';

interface SignallingOptions extends Omit<RequestDeskOptions, 'identify'> {
  /** The account that a device's client ID belongs to; null when it is nobody's yet. */
  ownerOf?: (clientId: string) => string | null;
  habits?: Habits;
}

/** Pulls the cable of the device that has this ID; each gives the function that mends it. */
export type Network = {
  /** Its peer connections lose every packet, and its lines to this server break. */
  cut: (clientId: string) => () => void;
  /** Only its peer connections do. */
  losePackets: (clientId: string) => () => void;
};

type Handler = (from: Connection, payload: unknown) => void;

const TOKEN_CHECK_MS = 500;

export class Signalling {
  /** Everything that passed through, in order. */
  readonly log = new EventLog();
  /** Connection requests, and what a test can do to them. */
  readonly requests: RequestDesk;
  readonly #directory: Directory;
  readonly #habits: Habits;
  readonly #io: Server;
  readonly #lines = new Set<Connection>();
  readonly #tokenCheck: NodeJS.Timeout;
  readonly #withheld = new Set<{ event: string; clientId?: string }>();
  /** Until when a device finds no way in. */
  readonly #cutUntil = new Map<string, number>();
  readonly #handlers: Map<string, Handler>;
  #cable: Cable | undefined;

  constructor(server: HttpServer, identify: Identify, options: SignallingOptions) {
    this.#directory = new Directory(options.ownerOf ?? (() => null));
    this.#habits = options.habits ?? new Habits();
    this.requests = new RequestDesk(this.#directory, { ...options, identify });
    const { requests } = this;
    const handlers: Record<string, Handler> = {
      'client:register': (from, payload) => this.#register(from, payload),
      'presence:subscribe': (from, payload) => this.#directory.watch(from, idIn(payload)),
      'presence:unsubscribe': (from, payload) => this.#directory.unwatch(from, idIn(payload)),
      ping: (from) => {
        // A phone whose ID has been set free hears of it here.
        if (from.waitsFor) this.#register(from, { clientId: from.waitsFor });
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
    this.#handlers = new Map(Object.entries(handlers));

    this.#io = new Server(server, {
      transports: ['websocket'],
      serveClient: false,
      allowRequest: (request, decide) => decide(null, !this.#isCut(deviceOf(request))),
    });
    const namespace = this.#io.of('/signaling');
    namespace.use((socket, next) => {
      const identity = identify(tokenOf(socket));
      socket.data.identity = identity;
      next(identity ? undefined : new Error('unauthorized'));
    });
    namespace.on('connection', (socket) => this.#welcome(socket, identify));
    this.#tokenCheck = setInterval(() => {
      for (const line of this.#lines) this.#checkToken(line);
    }, TOKEN_CHECK_MS).unref();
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
    for (const connection of this.#lines) {
      if (matches(connection.identity)) connection.tell('session:revoked');
    }
  }

  /**
   * Breaks the lines of the device that has this ID, and lets it in again after a while or when the
   * function that this gives is called. Other devices notice only that it is gone.
   */
  cut(clientId: string, milliseconds = Number.POSITIVE_INFINITY): () => void {
    const { device } = this.#lineOf(clientId);
    this.#cutUntil.set(device, Date.now() + milliseconds);
    for (const line of this.#lines) if (line.device === device) line.cut();
    return () => this.#cutUntil.delete(device);
  }

  /** Peer connections that are made from now on pass through a cable, which costs some speed. */
  layCable(): Network {
    this.#cable ??= new Cable();
    const cable = this.#cable;
    const losePackets = (clientId: string) => cable.cut(this.#lineOf(clientId).device);
    const cut = (clientId: string) => {
      const mends = [losePackets(clientId), this.cut(clientId)];
      return () => {
        for (const mend of mends) mend();
      };
    };
    return { cut, losePackets };
  }

  /** Loses a registration while its line stays up; the next `pong` says so. */
  forget(clientId: string): void {
    this.#directory.forget(this.#lineOf(clientId));
  }

  /** Keeps an answer from one client, or from all; gives the function that ends it. */
  withhold(event: 'pong' | 'client:registered', clientId?: string): () => void {
    const rule = { event, clientId };
    this.#withheld.add(rule);
    return () => this.#withheld.delete(rule);
  }

  async close(): Promise<void> {
    clearInterval(this.#tokenCheck);
    await this.#io.close();
    await this.#cable?.close();
  }

  #lineOf(clientId: string): Connection {
    const line = this.#directory.find(clientId);
    if (!line) throw new Error(`Nobody is registered as ${clientId}.`);
    return line;
  }

  /** A viewer is checked at the door only: its session outlasts its token, and it takes no kick. */
  #checkToken(line: Connection): void {
    if (!isViewerId(line.clientId ?? '') && !line.isEntitled()) line.kick();
  }

  #isWithheld(event: string, { clientId }: Connection): boolean {
    return [...this.#withheld].some(
      (rule) => rule.event === event && (rule.clientId ?? clientId) === clientId,
    );
  }

  #welcome(socket: Socket, identify: Identify): void {
    const { log } = this;
    const connection: Connection = {
      identity: socket.data.identity,
      device: deviceOf(socket.request),
      line: socket.id,
      clientId: null,
      tell: (event, payload) => {
        if (this.#isWithheld(event, connection)) return;
        for (const said of wordingsOf(this.#habits, connection, event, payload)) {
          log.add('server', connection.clientId ?? 'unregistered', event, said);
          socket.emit(event, ...(said === undefined ? [] : [said]));
        }
      },
      cut: () => socket.conn.close(),
      kick: () => socket.disconnect(),
      isEntitled: () => identify(tokenOf(socket)) !== null,
    };
    this.#lines.add(connection);
    let inTurn = Promise.resolve();
    socket.onAny((event: string, said: unknown) => {
      const payload = withoutAliases(said);
      const claimed = event === 'client:register' ? idIn(payload) : 'unregistered';
      log.add(connection.clientId ?? claimed, 'server', event, payload);
      this.#checkToken(connection);
      if (!socket.connected) return;
      inTurn = inTurn.then(async () => {
        const passed = this.#cable
          ? await this.#cable.reroute(connection.device, payload)
          : payload;
        if (passed !== null) this.#handlers.get(event)?.(connection, passed);
      });
    });
    socket.on('disconnect', () => {
      this.#lines.delete(connection);
      inTurn.then(() => {
        this.#directory.unwatchAll(connection);
        this.#directory.forget(connection);
      });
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

  #isCut(device: string): boolean {
    return (this.#cutUntil.get(device) ?? 0) > Date.now();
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
const tokenOf = (socket: Socket) => asText(asObject(socket.handshake.auth)?.token) ?? '';
