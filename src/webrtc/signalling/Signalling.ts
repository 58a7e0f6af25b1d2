// The viewer's line to the signalling server: who it is, whom it watches, and the waits for a line
// that is down.
import type { RenewResult } from '#/api/ApiError';
import { renewRefusedToken, triggerSessionRevoked } from '#/api/apiClient';
import { Epoch } from '#/common/Epoch';
import { asObject, asText } from '#/common/json';
import { Timer } from '#/common/Timer';
import type { IceCandidate } from '#/platform/webrtc/peerTypes';
import { Gate } from './Gate';
import { readSignal, type Signal } from './signals';
import type { openSignallingSocket, SignallingSocket, SocketAuth } from './socket';

export type TokenSource =
  | string
  | null
  | undefined
  | (() => string | null | undefined | Promise<string | null | undefined>);

type SentSignals = {
  'client:register': { clientId: string; platform: 'android' };
  'presence:subscribe': { clientId: string };
  'presence:unsubscribe': { clientId: string };
  'connection:request': {
    hostId: string;
    clientId: string;
    mode: 'control';
    sdp: string;
    offerRefresh: true;
    toolsOnly?: true;
    guestToken?: string;
    unattendedToken?: string;
  };
  'connection:offer-refreshed': { requestId: string; sdp: string };
  'sdp:offer': { sdp: string; clientId: string };
  'ice:candidate': { candidate: IceCandidate; targetId: string };
  'session:end': { peerId: string };
};

type LineListener = {
  onSignal(signal: Signal): void;
  /** The line has come up, and the server was told who this is. */
  onLine(): void;
};

const PING_MS = 20_000;
const RETRY_MS = 5000;
const INSCRIPTION_ATTENTE_MAX_MS = 5000;

export class Signalling {
  readonly #localClientId: string;
  readonly #open: typeof openSignallingSocket;
  readonly #listener: LineListener;
  #socket: SignallingSocket | null = null;
  readonly #line = new Epoch();
  #registered = false;
  #watched: string | null = null;
  /** What was sent while the line was down: the server takes nothing before the registration. */
  #unsent: (() => void)[] = [];
  /** What the server was shown last. */
  #shown: string | null = null;
  /** How often in a row it has turned the line away, and what has become of the token since. */
  #refusals = 0;
  #renewal: RenewResult = 'fresh';
  /** How often in a row it has let the line in and soon put it out again. */
  #kicks = 0;
  readonly #ping = new Timer();
  readonly #retry = new Timer();
  readonly #registration = new Gate();
  readonly #connection = new Gate();

  constructor(localClientId: string, open: typeof openSignallingSocket, listener: LineListener) {
    this.#localClientId = localClientId;
    this.#open = open;
    this.#listener = listener;
  }

  /** A line that was never opened isn't down. */
  get isDown(): boolean {
    return this.#socket !== null && !this.#socket.connected;
  }

  /** The test for "the line has held since now": what came while it was down is lost. */
  watchLine(): () => boolean {
    return this.#line.watch();
  }

  /** Opens the line; fails when the first attempt does, though further ones follow. */
  connect(address: string, token: TokenSource): Promise<void> {
    return new Promise((resolve, reject) => {
      const ask = authFrom(token);
      const socket = this.#open(address, (give) =>
        ask((shown) => {
          this.#shown = shown.token ?? null;
          give(shown);
        }),
      );
      this.#socket = socket;
      const on = (event: string, act: (payload: unknown) => void) =>
        socket.on(event, (payload) => {
          if (socket === this.#socket) act(payload);
        });
      on('connect', () => {
        this.#greet(socket);
        this.#listener.onLine();
        resolve();
      });
      on('connect_error', (error) => {
        console.warn('[WebRTC] signalling connection failed:', error);
        if (socket.active) reject(error);
        else this.#onRefusal(socket, error, reject);
      });
      on('disconnect', () => {
        this.#line.end();
        this.#registered = false;
        this.#registration.open();
        if (socket.active) return;
        this.#kicks += 1;
        this.#comeBack(socket);
      });
      on('error', (error) => {
        const message = asText(asObject(error)?.message);
        console.warn('[WebRTC] signalling error:', message ?? error);
        if (message === 'Invalid clientId') this.#registration.open();
      });
      on('client:registered', (payload) => {
        const clientId = asText(asObject(payload)?.clientId);
        if (clientId !== undefined && clientId !== this.#localClientId) return;
        this.#registered = true;
        this.#registration.open();
      });
      on('session:revoked', triggerSessionRevoked);
      socket.onAny((event, payload) => {
        const signal = readSignal(event, payload);
        if (signal && socket === this.#socket) this.#listener.onSignal(signal);
      });
    });
  }

  send<Event extends keyof SentSignals>(event: Event, payload: SentSignals[Event]): void {
    const socket = this.#socket;
    if (socket?.connected) socket.emit(event, payload);
    else if (socket) this.#unsent.push(() => socket.emit(event, payload));
  }

  /** Asks to be told when a device goes offline or is replaced, also after the line was down. */
  watch(clientId: string): void {
    this.#watched = clientId;
    if (!this.isDown) this.send('presence:subscribe', { clientId });
  }

  unwatch(): void {
    if (this.#watched === null) return;
    if (!this.isDown) this.send('presence:unsubscribe', { clientId: this.#watched });
    this.#watched = null;
  }

  /** Drops what still waits for the line; it spoke of a connection that is gone. */
  forgetUnsent(): void {
    this.#unsent = [];
  }

  close(): void {
    const socket = this.#socket;
    this.#socket = null;
    this.#ping.stop();
    this.#retry.stop();
    this.#unsent = [];
    this.annulerAttentesReprise();
    socket?.disconnect();
  }

  /** Waits until the line is up and the server knows this viewer again. "annule": the wait has lost
   * its owner. "expire": the line stayed down. */
  async attendreSignalisation(
    budgetMs: number,
    isCurrent: () => boolean,
  ): Promise<'pret' | 'annule' | 'expire'> {
    const deadline = Date.now() + budgetMs;
    do {
      const connected = await this.#attendreConnexion(deadline - Date.now());
      if (!isCurrent()) return 'annule';
      if (!connected) return 'expire';
      await this.#attendreInscription();
      if (!isCurrent()) return 'annule';
    } while (this.isDown);
    return 'pret';
  }

  /** Lets every wait go on, so that its owner sees that it is over. */
  annulerAttentesReprise(): void {
    this.#connection.open();
    this.#registration.open();
  }

  async #attendreConnexion(milliseconds: number): Promise<boolean> {
    if (!this.isDown) return true;
    if (milliseconds > 0) await this.#connection.wait(milliseconds);
    return !this.isDown;
  }

  async #attendreInscription(): Promise<void> {
    if (!this.#socket || (this.#socket.connected && this.#registered)) return;
    if (await this.#registration.wait(INSCRIPTION_ATTENTE_MAX_MS)) return;
    console.warn('[WebRTC] client:registered non reçu à temps — demande envoyée sans attendre');
  }

  #greet(socket: SignallingSocket): void {
    this.#registered = false;
    this.#refusals = 0;
    this.#retry.stop();
    this.send('client:register', { clientId: this.#localClientId, platform: 'android' });
    if (this.#watched !== null) this.send('presence:subscribe', { clientId: this.#watched });
    for (const send of this.#unsent.splice(0)) send();
    this.#connection.open();
    this.#ping.repeat(PING_MS, () => {
      if (!socket.connected) return;
      this.#kicks = 0;
      socket.emit('ping');
    });
  }

  /** As a rule the server turns a line away for a token that has run out. The library leaves it at that,
   * so the next attempt, with another token, is made here. */
  #onRefusal(socket: SignallingSocket, refusal: unknown, fail: (error: unknown) => void): void {
    this.#refusals += 1;
    if (this.#refusals === 1) {
      void this.#showAnotherToken(socket);
      return;
    }
    fail(this.#renewal === 'transient' ? new Error('network') : refusal);
    const wasConnected = this.#ping.isRunning;
    if (wasConnected) this.#comeBack(socket);
  }

  /** Ever less often, for as long as the server lets nobody in, or nobody stay. */
  #comeBack(socket: SignallingSocket): void {
    const waitMs = RETRY_MS * Math.max(1, this.#refusals - 1, this.#kicks);
    this.#retry.start(waitMs, () => void this.#showAnotherToken(socket));
  }

  async #showAnotherToken(socket: SignallingSocket): Promise<void> {
    this.#renewal = await renewRefusedToken(this.#shown);
    if (socket === this.#socket) socket.connect();
  }
}

export function authFrom(token: TokenSource): SocketAuth {
  return async (give) => {
    let current: string | null | undefined;
    try {
      current = typeof token === 'function' ? await token() : token;
    } catch (error) {
      console.warn('[WebRTC] no token for signalling:', error);
    }
    give(current ? { token: current } : {});
  };
}
