// A remote Windows computer as the service and its viewers know it: it comes and goes, lets viewers
// in, locks, restarts.
import { setTimeout as pause } from 'node:timers/promises';
import { parseJson } from '../../src/common/json.ts';
import { Admission, entersFreely } from './Admission.ts';
import type { HostMessage } from './channels/Visit.ts';
import type { Order, Received, Sight } from './control.ts';
import { Restarting } from './covers/Restarting.ts';
import { FileDesk } from './files/FileDesk.ts';
import { Machine } from './Machine.ts';
import { playChime } from './media/chime.ts';
import { type ComputerOptions, USUAL } from './options.ts';
import { type ConnectionRequest, type Place, SignallingLink } from './SignallingLink.ts';
import { lookAtMachine, lookAtViewer } from './sight.ts';
import { ViewerSession } from './ViewerSession.ts';

/** Long enough to read that the session was locked. */
const LOCK_NOTICE_MS = 1200;
/** How long the old side of a hand-over keeps the viewers that haven't moved on. */
const HAND_OVER_MS = 4000;
const KEPT_MESSAGES = 50_000;

export class Computer {
  readonly options: ComputerOptions;
  readonly received: Received[] = [];
  readonly files = new FileDesk();
  crashes = 0;
  readonly #place: Place;
  readonly #admission: Admission;
  readonly #sessions = new Map<string, ViewerSession>();
  /** Requests whose session the computer interrupted itself, by viewer. */
  readonly #interrupted = new Map<string, ConnectionRequest>();
  #machine: Machine;
  #link: SignallingLink | null = null;
  #online = false;
  #atSignIn = false;
  #blackScreen = false;
  #restarting = false;
  #starts = 1;

  constructor(place: Place, options: Partial<ComputerOptions>) {
    this.#place = place;
    this.options = { ...USUAL, ...options };
    this.#admission = new Admission(this.options);
    this.#machine = this.#start();
  }

  get clientId(): string {
    return this.#place.clientId;
  }

  get machine(): Machine {
    return this.#machine;
  }

  /** Null while the computer is offline. */
  get link(): SignallingLink | null {
    return this.#link;
  }

  /** Viewers now reach the sign-in screen and not somebody's session. */
  get atSignIn(): boolean {
    return this.#atSignIn;
  }

  /** Whether the computer's own monitor is dark. */
  get blackScreen(): boolean {
    return this.#blackScreen;
  }

  // Its line to the service.

  /** Resolves when the service knows the computer. A line that was there before ends then. */
  async goOnline(): Promise<void> {
    const { promise, resolve, reject } = Promise.withResolvers<void>();
    const before = this.#link;
    const link = new SignallingLink(this.#place, {
      registered: resolve,
      refused: (reason) => reject(new Error(`The service refused the computer: ${reason}`)),
      request: (request) => this.#admit(request),
      offer: (viewerId, sdp) => this.#answer(this.#sessions.get(viewerId), sdp),
      candidate: (viewerId, candidate) => {
        this.#sessions.get(viewerId)?.addCandidate(candidate);
      },
      ended: (viewerId) => {
        this.#admission.withdraw(viewerId);
        if (viewerId === undefined) this.#dismiss();
        else this.#hearOut(this.#sessions.get(viewerId));
        this.files.discardHalves(viewerId);
      },
    });
    this.#link = link;
    await promise;
    this.#online = true;
    before?.close();
    this.countViewers();
  }

  goOffline(): void {
    this.#link?.close();
    this.#link = null;
    this.#online = false;
    this.#admission.withdraw();
    this.#dismiss();
  }

  // Its viewers.

  leave(session: ViewerSession): void {
    session.close();
    this.#forget(session);
  }

  #hearOut(session: ViewerSession | undefined): void {
    if (!session) return;
    session.hearOut();
    this.#forget(session);
  }

  #forget(session: ViewerSession): void {
    const { viewerId } = session.request;
    if (this.#sessions.get(viewerId) !== session) return;
    this.#sessions.delete(viewerId);
    const cleared = this.#machine.annotations.clear(viewerId);
    if (cleared) for (const other of this.#sessions.values()) other.draw(cleared);
    this.countViewers();
  }

  /** Ends every session as the person at the computer does. */
  endSessions(): void {
    this.#tellAll({ type: 'session_ended_by_host' });
    // The words have to arrive before the line goes.
    setTimeout(() => this.#dismiss(), 300);
  }

  /** Tells the service and the person at the computer who is connected now. */
  countViewers(): void {
    const connected = [...this.#sessions.values()].filter((session) => session.connected);
    this.#link?.controlled(connected.length > 0);
    if (connected.length === 0) this.#blackScreen = false;
    this.#machine.visitors = connected.map(({ request, attended, safetyCode }) => {
      const name = request.requesterEmail ?? request.viewerId;
      return attended ? `${name} is connected, safety code ${safetyCode}` : `${name} is connected`;
    });
    this.#machine.desktop.changed();
  }

  annotate(from: ViewerSession, message: string): void {
    const { viewerId } = from.request;
    const annotation = this.#machine.annotations.take(message, viewerId, from.displayId);
    if (!annotation) return;
    for (const session of this.#sessions.values()) if (session !== from) session.draw(annotation);
  }

  blacken(on: boolean): void {
    this.#blackScreen = on;
    this.#tellAll({ type: 'black_screen', on });
  }

  record(viewerId: string, channel: string, message: string | Uint8Array): void {
    const content = typeof message === 'string' ? parseJson(message) : message.length;
    this.received.push({ viewerId, channel, message: content });
    // Nobody may ever ask for them.
    if (this.received.length > KEPT_MESSAGES) this.received.shift();
  }

  // Locked, unlocked, restarted.

  async lock(): Promise<void> {
    const machine = this.#machine;
    if (machine.locked) return;
    machine.lock();
    this.#tellAll({ type: 'session_locked', preloginAvailable: true });
    await pause(LOCK_NOTICE_MS);
    // It may have been opened or restarted at once.
    if (machine.locked && machine === this.#machine) await this.#handOver(true);
  }

  async unlock(): Promise<void> {
    if (!this.#machine.locked) return;
    this.#machine.unlock();
    if (this.#atSignIn) await this.#handOver(false);
  }

  async restart(): Promise<void> {
    const { canRestart, restartAfterMs, awayMs } = this.options;
    if (!canRestart || this.#restarting) return;
    this.#restarting = true;
    await pause(restartAfterMs);
    this.#machine.show(new Restarting());
    await pause(500);
    this.goOffline();
    this.#machine.switchOff();
    await pause(awayMs);
    this.#starts += 1;
    this.#interrupted.clear();
    this.#machine = this.#start();
    this.#atSignIn = false;
    this.#restarting = false;
    await this.#comeBack();
  }

  /** What somebody in front of the computer does, or what happens to it. */
  async obey(order: Order): Promise<void> {
    switch (order.name) {
      case 'look':
      case 'examineFile':
        break;
      case 'putFile':
        this.files.disk.put(order.path, order.content);
        break;
      case 'change':
        Object.assign(this.options, order.options);
        this.#machine.desktop.changed();
        break;
      case 'decide':
        this.#admission.decide(order.answer, order.viewerId);
        break;
      case 'chat':
        this.#tellAll({ type: 'chat', text: order.text });
        break;
      case 'copyText':
        this.#machine.clipboard.copyText(order.text);
        break;
      case 'endSessions':
        this.endSessions();
        break;
      case 'dropViewers':
        this.#dismiss();
        break;
      case 'crashConnection':
        this.#sessions.get(order.viewerId)?.crash();
        break;
      case 'goOffline':
        this.goOffline();
        break;
      case 'goOnline':
        await this.goOnline();
        break;
      case 'lock':
        await this.lock();
        break;
      case 'unlock':
        await this.unlock();
        break;
      case 'restart':
        await this.restart();
        break;
    }
  }

  look(): Sight {
    return {
      starts: this.#starts,
      online: this.#online,
      crashes: this.crashes,
      blackScreen: this.#blackScreen,
      asking: this.#admission.waiting,
      viewers: [...this.#sessions.values()].map(lookAtViewer),
      transfers: this.files.transfers,
      partialFiles: this.files.halves,
      ...lookAtMachine(this.#machine),
    };
  }

  #start(): Machine {
    return new Machine(this.options, this.files.disk, {
      copied: (copied) => {
        for (const session of this.#sessions.values()) {
          if ('image' in copied) session.copyImage(copied.image);
          else if (session.mayUseClipboard) session.say({ type: 'clipboard', text: copied.text });
        }
      },
      sound: () => {
        playChime(1.5, (packet) => {
          for (const session of this.#sessions.values()) session.play(packet);
        });
      },
      secured: () => {
        for (const session of this.#sessions.values()) session.saySecurity();
      },
      lock: () => this.lock(),
      signedIn: () => this.unlock(),
    });
  }

  /**
   * The agent of the session and the one of the sign-in screen take turns: the new one registers,
   * and the viewers follow it.
   */
  async #handOver(atSignIn: boolean): Promise<void> {
    this.#atSignIn = atSignIn;
    if (!this.#link) return;
    const before = [...this.#sessions.values()];
    for (const { request } of before) this.#interrupted.set(request.viewerId, request);
    await this.#comeBack();
    setTimeout(() => {
      for (const session of before) this.leave(session);
    }, HAND_OVER_MS);
  }

  async #comeBack(): Promise<void> {
    try {
      await this.goOnline();
    } catch (error) {
      // Its owner may have removed it from the account meanwhile.
      console.warn(error instanceof Error ? error.message : error);
    }
  }

  async #admit(request: ConnectionRequest): Promise<void> {
    const { viewerId } = request;
    const free = entersFreely(request, this.options, this.#returns(request));
    if (!free) {
      const answer = await this.#admission.ask(request);
      if (answer !== 'accepted') {
        this.#link?.refuse(request, answer);
        return;
      }
    }
    const earlier = this.#sessions.get(viewerId);
    const session = new ViewerSession(this, request, earlier?.posture);
    session.attended = !free || earlier?.attended === true;
    this.#sessions.set(viewerId, session);
    earlier?.close();
    if (await this.#answer(session, request.sdp)) this.#link?.accept(request);
  }

  /** Whether this viewer was let in before, and only its line or the computer interrupted it. */
  #returns({ viewerId, accountId }: ConnectionRequest): boolean {
    const earlier = this.#sessions.get(viewerId)?.request ?? this.#interrupted.get(viewerId);
    this.#interrupted.delete(viewerId);
    return earlier !== undefined && earlier.accountId === accountId;
  }

  async #answer(session: ViewerSession | undefined, offer: string): Promise<boolean> {
    if (!session) return false;
    try {
      await session.answer(offer);
      return true;
    } catch (error) {
      const { viewerId } = session.request;
      // A viewer that has asked again meanwhile is answered there.
      if (this.#sessions.get(viewerId) !== session) return false;
      console.warn(`An offer of ${viewerId} could not be answered:`, error);
      this.leave(session);
      return false;
    }
  }

  #dismiss(): void {
    for (const session of [...this.#sessions.values()]) this.leave(session);
  }

  #tellAll(message: HostMessage): void {
    for (const session of this.#sessions.values()) session.say(message);
  }
}
