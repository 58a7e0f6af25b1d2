// The far side of a viewer's client on a bad day: the lab's signalling server with an administrator, and
// a host with somebody in front of it, on lines that come and go. It alone knows what gets through.
import { Epoch } from '#/common/Epoch';
import { asObject, asText, type JsonObject } from '#/common/json';
import { type Connection, Directory } from '../../lab/signalling/Directory';
import { RequestDesk } from '../../lab/signalling/RequestDesk';
import { HOST, type startClient, VIEWER } from './startClient';

type Near = Awaited<ReturnType<typeof startClient>>;

/** Who is asked, how long they think, and what they say. */
type Person = { thinks: number; agrees: boolean };

/** So long a connection takes to notice what is so. */
const NOTICED_AFTER_MS = { connected: 100, disconnected: 5000, failed: 15_000 };
const TO_THE_SERVER_MS = 20;
/** A viewer hears of a new agent at once, and may ask before it listens. */
const AGENT_START_MS = 500;

const ADA = { kind: 'account', accountId: 'ada', loginId: 'ada', email: 'ada@test' } as const;
const AGENT = { kind: 'machine', clientId: HOST, ownerId: 'ada' } as const;

export class FarSide {
  /** Null when the host answers by itself. */
  onSite: Person | null = null;
  administrator: Person | null = null;
  /** How long the host takes to hear of something. */
  delayMs = 0;
  /** A phone ignores an offer of new roads. */
  takesNewRoads = true;
  /** What has reached the host on the control channel. */
  readonly heard: unknown[] = [];
  readonly #near: Near;
  readonly #directory = new Directory(() => null);
  readonly #desk = new RequestDesk(this.#directory, { identify: () => null });
  readonly #viewer: Connection;
  readonly #viewerLine = new Epoch();
  #host: Connection;
  /** The offer that the host has answered, until its agent changes. */
  #answered: string | null = null;
  /** The offer about which somebody on site is asked. */
  #asked: string | null = null;
  #losesPackets = false;

  constructor(near: Near) {
    this.#near = near;
    const { socket } = near;
    this.#viewer = lineOf(ADA, (event, payload) => socket.arrive(event, payload));
    this.#directory.register(this.#viewer, VIEWER);
    this.#host = this.#newAgent();
    socket.onSent = (event, payload) => {
      const isCurrent = this.#viewerLine.watch();
      setTimeout(() => {
        if (isCurrent()) this.#hearViewer(event, asObject(payload) ?? {});
      }, TO_THE_SERVER_MS);
    };
  }

  /** Whether the viewer's latest connection reaches the host that let it in. */
  get carries(): boolean {
    const peer = this.#near.peers.at(-1);
    if (!peer || peer.isClosed || this.#losesPackets || this.#answered === null) return false;
    const { answeredOffer, remoteDescription } = peer;
    return (
      this.#answered === this.#named(answeredOffer) &&
      remoteDescription?.sdp === `answer to ${this.#answered}`
    );
  }

  /** The viewer's line to the server. */
  setViewerLine(isUp: boolean): void {
    const { socket } = this.#near;
    if (socket.connected === isUp) return;
    if (isUp) {
      socket.goUp();
      return;
    }
    this.#viewerLine.end();
    this.#directory.unwatchAll(this.#viewer);
    this.#directory.forget(this.#viewer);
    socket.goDown();
  }

  setHostLine(isUp: boolean): void {
    if (isUp) this.#directory.register(this.#host, HOST);
    else this.#directory.forget(this.#host);
  }

  setPackets(pass: boolean): void {
    this.#passOn();
    this.#losesPackets = !pass;
    this.look();
  }

  /** Another agent takes over, as when the computer is locked. The old one may say goodbye. */
  changeAgent(saysGoodbye: boolean): void {
    this.#passOn();
    if (saysGoodbye && this.carries) this.#near.peer().channel('hid').close();
    this.#host = this.#newAgent();
    this.#answered = null;
    this.#asked = null;
    this.look();
  }

  /** Lets the viewer's connection notice what has changed. */
  look(): void {
    this.#passOn();
    const peer = this.#near.peers.at(-1);
    const { carries } = this;
    if (!peer?.remoteDescription) return;
    const state = peer.connectionState;
    const next = carries ? 'connected' : state === 'connected' ? 'disconnected' : 'failed';
    if (state === next) return;
    setTimeout(() => {
      if (peer.isClosed || peer !== this.#near.peers.at(-1) || carries !== this.carries) return;
      const isFirst = carries && peer.connectionState === 'new';
      peer.become(next);
      if (isFirst) peer.channel('hid').emit('open');
      this.#passOn();
    }, NOTICED_AFTER_MS[next]);
  }

  #newAgent(): Connection {
    // Only a request that nobody has to agree to is repeated by itself when it gets lost.
    const isTakingOver = this.#answered !== null && this.administrator === null;
    const listensAt = Date.now() + (isTakingOver ? AGENT_START_MS : 0);
    const agent = lineOf(AGENT, (event, payload) => {
      setTimeout(() => {
        if (agent !== this.#host || Date.now() < listensAt) return;
        this.#hearAsHost(event, asObject(payload) ?? {});
      }, this.delayMs);
    });
    this.#directory.register(agent, HOST);
    return agent;
  }

  /** An open channel keeps what it is given until the line carries it. */
  #passOn(): void {
    if (this.carries) this.heard.push(...this.#near.peer().channel('hid').sent.splice(0));
  }

  /** Each connection counts its own offers. */
  #named(sdp: string | undefined): string {
    return `${this.#near.peers.length}: ${sdp}`;
  }

  #hearViewer(event: string, said: JsonObject): void {
    const clientId = asText(said.clientId) ?? '';
    const named = { ...said, sdp: this.#named(asText(said.sdp)) };
    switch (event) {
      case 'client:register':
        this.#directory.register(this.#viewer, clientId);
        break;
      case 'presence:subscribe':
        this.#directory.watch(this.#viewer, clientId);
        break;
      case 'connection:request':
        this.#desk.needApproval(this.administrator !== null);
        this.#desk.request(this.#viewer, named);
        if (this.administrator) this.#decide(this.administrator);
        this.#tellAddress(clientId);
        break;
      case 'connection:offer-refreshed':
        this.#desk.freshOffer(this.#viewer, named);
        break;
      case 'sdp:offer':
        this.#desk.offer(this.#viewer, named);
        this.#tellAddress(clientId);
        break;
    }
  }

  /** Addresses follow each offer; an absent host costs an error for every one. */
  #tellAddress(targetId: string): void {
    this.#desk.candidate(this.#viewer, { targetId, candidate: { candidate: 'here' } });
  }

  #decide({ thinks, agrees }: Person): void {
    setTimeout(() => void (agrees ? this.#desk.approve() : this.#desk.reject()), thinks);
  }

  #hearAsHost(event: string, said: JsonObject): void {
    const offer = asText(said.sdp) ?? '';
    if (event === 'sdp:offer') {
      if (this.takesNewRoads && this.#answered !== null) this.#answer(offer);
    } else if (event === 'connection:request') {
      const isAsking = this.#asked !== null;
      this.#asked = offer;
      const { thinks, agrees } = this.onSite ?? { thinks: 50, agrees: true };
      if (isAsking) return;
      const agent = this.#host;
      setTimeout(() => {
        if (agent !== this.#host || this.#asked === null) return;
        const response = { viewerId: VIEWER, hostId: ADA.accountId, accepted: agrees };
        this.#desk.response(agent, response);
        if (agrees) this.#answer(this.#asked);
        this.#asked = null;
      }, thinks);
    }
  }

  #answer(offer: string): void {
    this.#answered = offer;
    this.#desk.answer(this.#host, { hostId: VIEWER, sdp: `answer to ${offer}` });
    setTimeout(() => this.look(), 0);
  }
}

function lineOf(identity: Connection['identity'], tell: Connection['tell']): Connection {
  const nothing = () => {};
  return {
    identity,
    device: identity.kind,
    line: `line of ${identity.kind}`,
    clientId: null,
    tell,
    cut: nothing,
    kick: nothing,
    isEntitled: () => true,
  };
}
