// What holds a sender back before each chunk: a pause, a full channel, a receiver that lags, and
// the turn of the app's other work.
import { Timer } from '#/common/Timer';
import { StallBudget } from './clocks';
import {
  HIGH_WATER_MARK,
  INITIAL_FLOW_STATE,
  MAX_IN_FLIGHT_BYTES,
  mustThrottle,
  noteAck,
  peerHasAll,
  peerMoved,
  progressBytes,
} from './flow';
import type { Lane } from './Lane';
import { isEffectivelyPaused } from './pause';

const SEND_YIELD_EVERY_CHUNKS = 16;
const SEND_YIELD_EVERY_MS = 50;
const FIRST_ACK_GRACE_MS = 3000;
const STALL_TIMEOUT_MS = 20_000;
/** Longer than a channel gets: a receiver confirms nothing while its disk catches up. */
const UNCONFIRMED_TIMEOUT_MS = 90_000;
const BRAKE_CHECK_MS = 25;
const TAIL_CHECK_MS = 150;

type Sender = {
  /** Every wait ends when this turns false. */
  isRunning(): boolean;
  /** The channel takes nothing any more, or the receiver confirms nothing. */
  onStall(): void;
};

export class SendBrakes {
  readonly #lane: Lane;
  readonly #sender: Sender;
  readonly #timer = new Timer();
  #flow = INITIAL_FLOW_STATE;
  #peerSilent = false;
  #chunksSinceYield = 0;
  #yieldedAt = Date.now();
  #yields = 0;
  #wakeSend: (() => void) | null = null;

  constructor(lane: Lane, sender: Sender) {
    this.#lane = lane;
    this.#sender = sender;
  }

  /** For the log. */
  get summary(): string {
    const confirmed = this.#flow.peerReceived ?? 'aucun';
    return `${this.#yields} yields, confirmed ${confirmed}${this.#peerSilent ? ' (pair muet)' : ''}`;
  }

  delivered(sent: number): number {
    return progressBytes(sent, this.#buffered, this.#flow);
  }

  noteAck(bytes: number): void {
    this.#flow = noteAck(this.#flow, bytes);
    this.wakeSendLoop();
  }

  readonly wakeSendLoop = (): void => this.#wakeSend?.();

  /** `start` is the offset at which this send began. */
  async beforeChunk(sent: number, start: number): Promise<void> {
    await this.#yieldWhenDue();
    await this.waitWhilePaused();
    await this.#drainUntil(() => this.#buffered <= HIGH_WATER_MARK, BRAKE_CHECK_MS);
    if (sent - start >= MAX_IN_FLIGHT_BYTES) await this.#awaitFirstAck();
    await this.#awaitConfirmation(sent);
  }

  async waitWhilePaused(): Promise<void> {
    while (this.#sender.isRunning() && this.#isPaused) await this.#waitSendWake();
  }

  /** Waits until the last bytes of the file have left. */
  reportDrain(size: number, onRound: () => void): Promise<void> {
    const hasLeft = () => peerHasAll(size, this.#flow) || this.#buffered <= 0;
    return this.#drainUntil(hasLeft, TAIL_CHECK_MS, onRound);
  }

  get #buffered(): number {
    return this.#lane.deps.bufferedAmount?.() ?? 0;
  }

  get #isPaused(): boolean {
    return isEffectivelyPaused(this.#lane.pause);
  }

  /** Nothing can be expected of the receiver right now. */
  get #isExcused(): boolean {
    return this.#isPaused || !this.#lane.isLineUp;
  }

  async #yieldWhenDue(): Promise<void> {
    const isDue =
      this.#chunksSinceYield >= SEND_YIELD_EVERY_CHUNKS ||
      Date.now() - this.#yieldedAt >= SEND_YIELD_EVERY_MS;
    // In the background there is no screen to draw, and Android runs no timer that would end the wait.
    if (isDue && !this.#lane.isInBackground) {
      await this.#waitSendWake(0);
      this.#yields += 1;
      this.#chunksSinceYield = 0;
      this.#yieldedAt = Date.now();
    }
    this.#chunksSinceYield += 1;
  }

  async #drainUntil(isDrained: () => boolean, checkMs: number, onRound?: () => void) {
    const budget = new StallBudget();
    let level = this.#buffered;
    let flow = this.#flow;
    while (this.#sender.isRunning() && !isDrained()) {
      const moved = this.#buffered < level || peerMoved(flow, this.#flow) || this.#isExcused;
      if (moved) level = this.#buffered;
      flow = this.#flow;
      if (budget.tick(moved) > STALL_TIMEOUT_MS) return this.#sender.onStall();
      onRound?.();
      await this.#waitSendWake(checkMs);
    }
  }

  async #awaitConfirmation(sent: number): Promise<void> {
    const budget = new StallBudget();
    let flow = this.#flow;
    while (this.#sender.isRunning() && mustThrottle(sent, this.#flow)) {
      const moved = peerMoved(flow, this.#flow) || this.#isExcused;
      flow = this.#flow;
      if (budget.tick(moved) > UNCONFIRMED_TIMEOUT_MS) return this.#sender.onStall();
      await this.#waitSendWake(TAIL_CHECK_MS);
    }
  }

  /** An older peer never acknowledges; after a grace it is sent to without that brake. */
  async #awaitFirstAck(): Promise<void> {
    const budget = new StallBudget();
    while (this.#sender.isRunning() && this.#flow.peerReceived === null && !this.#peerSilent) {
      this.#peerSilent = budget.tick(this.#isExcused) >= FIRST_ACK_GRACE_MS;
      if (this.#peerSilent) this.#lane.deps.log?.('[files] the peer sends no acknowledgements');
      else await this.#waitSendWake(BRAKE_CHECK_MS);
    }
  }

  /** Ends when something may have changed, and after the given time at the latest. */
  #waitSendWake(milliseconds?: number): Promise<void> {
    if (!this.#sender.isRunning()) return Promise.resolve();
    return new Promise((resolve) => {
      const stopListening = this.#lane.deps.onBufferedAmountLow?.(this.wakeSendLoop);
      if (milliseconds !== undefined) this.#timer.start(milliseconds, this.wakeSendLoop);
      this.#wakeSend = () => {
        this.#wakeSend = null;
        this.#timer.stop();
        stopListening?.();
        resolve();
      };
    });
  }
}
