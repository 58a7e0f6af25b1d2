// The host's line to the signalling server, for one sharing run: it registers the phone, keeps the line
// alive and hands on what viewers send. Once closed it neither sends nor reports anything.
import type { RenewResult } from '#/api/ApiError';
import { triggerSessionRevoked } from '#/api/apiClient';
import { asBoolean, asObject, asText } from '#/common/json';
import { authFrom, type TokenSource } from '#/webrtc/signalling/Signalling';
import type { HostSlots } from '../ground/HostSlots';
import { HOST_AGENT, HOST_CAPS } from './hostAgent';
import type { Emit, HostSocket, openHostSocket } from './hostSocket';
import { Recovery } from './Recovery';
import { Registration } from './Registration';
import { Watchdog } from './Watchdog';

const HOST_ID_OWNED_CODE = 'host_id_owned';

export type LinkEnv = {
  openSocket: typeof openHostSocket;
  renewToken(): Promise<RenewResult>;
  onNetworkFound(listener: () => void): () => void;
};

interface LinkUser {
  hasViewers(): boolean;
  onRequest(payload: unknown): void;
  onCandidate(payload: unknown): void;
  onTerminated(): void;
  /** The server's own ping or news of the network, which arrive also while every timer is frozen. */
  onSignOfLife(): void;
  /** Neither a timer nor a heartbeat will come before the user returns. */
  isWithoutClock(): boolean;
}

export class HostLink {
  readonly #clientId: string;
  readonly #owner: HostSlots;
  readonly #user: LinkUser;
  readonly #env: LinkEnv;
  readonly #registration: Registration;
  readonly #watchdog: Watchdog;
  readonly #recovery: Recovery;
  #socket: HostSocket | null = null;
  /** What was sent while the line was down: the server takes nothing before the registration. */
  #unsent: (() => void)[] = [];
  #failFirstConnection: (error: unknown) => void = () => {};
  #stopWatchingNetwork = () => {};

  constructor(clientId: string, owner: HostSlots, user: LinkUser, env: LinkEnv) {
    this.#clientId = clientId;
    this.#owner = owner;
    this.#user = user;
    this.#env = env;
    const reopen = () => {
      this.#socket?.disconnect();
      this.#socket?.connect();
    };
    this.#registration = new Registration(
      { register: () => this.#register(), ping: () => this.#watchdog.sendPing(Date.now()) },
      owner,
    );
    this.#watchdog = new Watchdog({ ping: () => this.#ping(), reopen }, this.#registration);
    this.#recovery = new Recovery({
      isOpening: () => this.#socket?.io.engine.readyState === 'opening',
      open: () => this.#socket?.connect(),
      reopen,
      renewToken: env.renewToken,
      giveUp: () => {
        owner.onSignalingStateChange.tell('offline');
        this.#failFirstConnection(new Error('The service renews no token for this host.'));
      },
    });
  }

  /** Fails when the first attempt does, or the line is closed before. A `staticToken` can't be
   * renewed, so with it a kick and a refusal are final. */
  connect(address: string, token: TokenSource, staticToken: boolean): Promise<void> {
    return new Promise((resolve, reject) => {
      const socket = this.#env.openSocket(address, authFrom(token));
      this.#socket = socket;
      this.#failFirstConnection = reject;
      this.#stopWatchingNetwork = this.#env.onNetworkFound(() => {
        this.#recovery.foundNetwork();
        this.#user.onSignOfLife();
        this.recoverWithoutClock();
      });
      const on = (event: string, act: (payload: unknown) => void) =>
        socket.on(event, (payload) => {
          if (socket === this.#socket) act(payload);
        });
      on('connect', () => {
        this.#greet();
        resolve();
      });
      on('connect_error', (error) => {
        console.error('[MVMobileHost] connect_error:', error);
        // The library goes on trying unless the server itself has refused, as it does a guest session
        // that it has forgotten, and a token that has run out.
        const isRefused = !socket.active;
        if (!isRefused || staticToken || this.#recovery.isInVain) reject(error);
        if (isRefused && staticToken) this.#owner.onSignalingStateChange.tell('offline');
        else if (isRefused) this.#recovery.scheduleServerReconnect();
        this.recoverWithoutClock();
      });
      on('disconnect', (reason) => this.#lost(reason, staticToken));
      on('client:registered', (payload) => {
        const clientId = asText(asObject(payload)?.clientId) ?? this.#clientId;
        if (clientId === this.#clientId) this.#registration.marquerInscrit();
      });
      on('error', (error) => {
        if (asObject(error)?.code === HOST_ID_OWNED_CODE) this.#registration.refused();
      });
      on('pong', (payload) => {
        this.#watchdog.heardPong();
        this.#recovery.heardPong();
        this.#registration.lirePresence(asBoolean(asObject(payload)?.registered));
      });
      on('session:revoked', () => {
        console.info('[MVMobileHost] session:revoked reçu — purge session + retour login');
        triggerSessionRevoked();
      });
      on('session:terminated', (payload) => {
        const reason = asText(asObject(payload)?.reason) ?? 'inconnu';
        console.info(`[MVMobileHost] session:terminated (${reason}) — fermeture des sessions`);
        this.#user.onTerminated();
      });
      on('connection:request', this.#user.onRequest);
      on('ice:candidate', this.#user.onCandidate);
      socket.io.on('ping', this.#user.onSignOfLife);
      socket.io.on('reconnect_attempt', (attempt) => {
        console.info('[MVMobileHost] reconnect_attempt', attempt);
        this.#recovery.attempted();
      });
      socket.io.on('reconnect', (attempts) => {
        console.info('[MVMobileHost] reconnect OK après', attempts, 'tentative(s)');
      });
    });
  }

  readonly emit: Emit = (event, payload) => {
    const socket = this.#socket;
    if (socket?.connected) socket.emit(event, payload);
    else if (socket) this.#unsent.push(() => socket.emit(event, payload));
  };

  /** Does what frozen timers have missed. */
  heartbeat(now: number): void {
    this.#recovery.reprendreSiGele(now);
    this.#watchdog.heartbeat(now);
  }

  /** Not before the library has finished with the event that it is telling. */
  recoverWithoutClock(): void {
    if (this.#user.isWithoutClock()) void Promise.resolve().then(() => this.#recovery.hasten());
  }

  verifierInscription(reason: string): void {
    if (this.#watchdog.isRunning) this.#registration.verifierInscription(Date.now(), reason);
  }

  close(): void {
    const socket = this.#socket;
    this.#socket = null;
    this.#unsent = [];
    this.#watchdog.stop();
    this.#recovery.rest();
    this.#failFirstConnection(new Error('The host was stopped before it was connected.'));
    socket?.disconnect();
    this.#stopWatchingNetwork();
  }

  #greet(): void {
    console.info('[MVMobileHost] socket connect → (ré)inscription client:register');
    this.#recovery.rest();
    this.#watchdog.start();
    this.#registration.oublierInscription();
    this.#registration.demanderInscription();
    for (const send of this.#unsent.splice(0)) send();
  }

  #lost(reason: unknown, staticToken: boolean): void {
    console.info('[MVMobileHost] socket disconnect:', reason);
    this.#watchdog.stop();
    this.#registration.oublierInscription();
    const wasKicked = reason === 'io server disconnect';
    if (!wasKicked) this.#recovery.lost();
    else if (!staticToken) this.#recovery.scheduleServerReconnect();
    this.#owner.onSignalingStateChange.tell(wasKicked && staticToken ? 'offline' : 'reconnecting');
    this.recoverWithoutClock();
  }

  #register(): void {
    const clientId = this.#clientId;
    this.emit('client:register', {
      clientId,
      platform: 'android',
      agent: HOST_AGENT,
      caps: HOST_CAPS,
    });
  }

  #ping(): void {
    this.#socket?.emit('ping');
    if (this.#user.hasViewers()) this.emit('host:controlled', { active: true });
  }
}
