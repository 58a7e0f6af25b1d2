// The computer's line to the signalling server.
import { io, type Socket } from 'socket.io-client';
import { asBoolean, asObject, asText } from '../../src/common/json.ts';

/**
 * Connects the computer to the signalling server over a socket and translates both ways between
 * its messages and typed calls. What comes in is unknown data, so each handler picks out its
 * fields through the json helpers before it calls one of the LinkEvents. A connection request
 * arrives through readRequest(), and the same request object is later handed to accept() or
 * refuse(), which send its ids back. Answers and candidates then go out by viewer id until
 * close().
 */
export interface Place {
  /** The address of the signalling server, as "http://127.0.0.1:4780". */
  signalling: string;
  clientId: string;
  /** With which the computer answers for itself, as long as it runs. */
  token: string;
}

export interface ConnectionRequest {
  viewerId: string;
  /** The account that asks. */
  accountId: string | null;
  requesterEmail: string | null;
  sdp: string;
  unattended: boolean;
  guest: boolean;
  toolsOnly: boolean;
}

interface LinkEvents {
  registered(): void;
  /** The service doesn't let the computer in; it will not try again. */
  refused(reason: string): void;
  request(request: ConnectionRequest): void;
  offer(viewerId: string, sdp: string): void;
  candidate(viewerId: string, candidate: RTCIceCandidateInit): void;
  /** One viewer's session has ended, or all of them. */
  ended(viewerId?: string): void;
}

export class SignallingLink {
  readonly #socket: Socket;
  readonly #clientId: string;

  constructor({ signalling, clientId, token }: Place, events: LinkEvents) {
    this.#clientId = clientId;
    const socket = io(`${signalling}/signaling`, {
      transports: ['websocket'],
      forceNew: true,
      reconnectionDelayMax: 2000,
      auth: { token },
      query: { device: clientId },
    });
    this.#socket = socket;
    // "connect" comes again after each reconnection, and the new socket session has to be
    // registered anew.
    socket.on('connect', () => socket.emit('client:register', { clientId, platform: 'windows' }));
    socket.on('client:registered', () => events.registered());
    socket.on('connect_error', ({ message }) => {
      // A line that is only down is tried again by itself.
      if (!socket.active) events.refused(message);
    });
    socket.on('error', (payload: unknown) => {
      events.refused(asText(asObject(payload)?.message) ?? 'no reason given');
    });
    socket.on('connection:request', (payload: unknown) => {
      // A request without a viewer id or an offer is dropped without a response, as there would be
      // nobody to answer or nothing to take up.
      const request = readRequest(payload);
      if (request) events.request(request);
    });
    socket.on('sdp:offer', (payload: unknown) => {
      const fields = asObject(payload);
      // Missing fields become empty strings, so the listener has to cope with a viewer id that
      // matches no session.
      events.offer(asText(fields?.viewerId) ?? '', asText(fields?.sdp) ?? '');
    });
    socket.on('ice:candidate', (payload: unknown) => {
      const fields = asObject(payload);
      const candidate = asObject(fields?.candidate);
      if (candidate) events.candidate(asText(fields?.fromId) ?? '', candidate);
    });
    socket.on('session:ended', (payload: unknown) => {
      // Without a peerId this passes undefined, which means all sessions, just as
      // "session:terminated" does.
      events.ended(asText(asObject(payload)?.peerId));
    });
    socket.on('session:terminated', () => events.ended());
  }

  accept({ viewerId, accountId }: ConnectionRequest): void {
    // `hostId` returns the account id that readRequest() took from the request's own `hostId`.
    this.#respond({ accepted: true, viewerId, hostId: accountId });
  }

  refuse({ viewerId, accountId }: ConnectionRequest, reason: 'declined' | 'timeout'): void {
    this.#respond({ accepted: false, viewerId, hostId: accountId, reason });
  }

  answer(viewerId: string, sdp: string): void {
    // Here `hostId` carries the viewer's id, unlike in the connection response, where it carries
    // the account's.
    this.#socket.emit('sdp:answer', { sdp, hostId: viewerId });
  }

  candidate(viewerId: string, candidate: RTCIceCandidateInit): void {
    this.#socket.emit('ice:candidate', { candidate, targetId: viewerId });
  }

  controlled(active: boolean): void {
    this.#socket.emit('host:controlled', { active });
  }

  close(): void {
    // A deliberate disconnect also stops socket.io from reconnecting by itself.
    this.#socket.disconnect();
  }

  #respond(response: object): void {
    this.#socket.emit('connection:response', { ...response, clientId: this.#clientId });
  }
}

/**
 * Only the viewer id and the offer are required. Missing texts become null, and a flag counts as
 * set only when it reads as exactly true.
 */
function readRequest(payload: unknown): ConnectionRequest | undefined {
  const fields = asObject(payload);
  const viewerId = asText(fields?.viewerId);
  const sdp = asText(fields?.sdp);
  if (!fields || viewerId === undefined || sdp === undefined) return undefined;
  return {
    viewerId,
    sdp,
    accountId: asText(fields.hostId) ?? null,
    requesterEmail: asText(fields.requesterEmail) ?? null,
    unattended: asBoolean(fields.unattended) === true,
    guest: asBoolean(fields.guest) === true,
    toolsOnly: asBoolean(fields.toolsOnly) === true,
  };
}
