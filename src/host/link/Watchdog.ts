// Finds out that a socket which looks connected is dead: it pings, and has the socket opened anew when
// the server stays silent. It runs from each connection to its loss.
import { Timer } from '#/common/Timer';
import { isOverdue } from './heartbeat';
import type { Registration } from './Registration';

const PING_INTERVAL_MS = 15_000;
/**
 * Compared at ticks alone: a registration asked for at the start and still unacknowledged is 15 s
 * old at the first tick, and 15 > 10 reopens the line.
 */
const REGISTER_ACK_TIMEOUT_MS = 10_000;
/**
 * Must be exceeded, not just reached: with ticks at exactly 15, 30, 45 and 60 s of silence, the
 * one at 45 still waits and the one at 60 reopens.
 */
const PONG_STALE_MS = 45_000;
/** A longer gap between two ticks is the app's own sleep, not the server's silence. */
const WATCHDOG_SLEPT_MS = 30_000;

type Line = { ping(): void; reopen(): void };

export class Watchdog {
  readonly #line: Line;
  readonly #registration: Registration;
  readonly #pingInterval = new Timer();
  readonly #pongWatchdog = new Timer();
  #lastPingAt = 0;
  #lastPongAt = 0;
  #lastWatchdogTickAt = 0;

  constructor(line: Line, registration: Registration) {
    this.#line = line;
    this.#registration = registration;
  }

  get isRunning(): boolean {
    return this.#pongWatchdog.isRunning;
  }

  /**
   * All three times begin at now, since a tick time left at 0 would make the first tick look like
   * the end of a long sleep.
   */
  start(): void {
    const now = Date.now();
    this.#lastPingAt = now;
    this.#lastPongAt = now;
    this.#lastWatchdogTickAt = now;
    this.#pingInterval.repeat(PING_INTERVAL_MS, () => this.sendPing(Date.now()));
    this.#pongWatchdog.repeat(PING_INTERVAL_MS, () => this.#watchdogTick(Date.now()));
  }

  stop(): void {
    this.#pingInterval.stop();
    this.#pongWatchdog.stop();
  }

  heardPong(): void {
    this.#lastPongAt = Date.now();
  }

  sendPing(now: number): void {
    this.#lastPingAt = now;
    this.#line.ping();
  }

  /** Does what the timers have missed. */
  heartbeat(now: number): void {
    if (!this.isRunning) return;
    // A beat steps in from 16 s on, the interval plus one beat, so timers that run on time are not
    // doubled.
    if (isOverdue(this.#lastPingAt, PING_INTERVAL_MS, now)) this.sendPing(now);
    if (isOverdue(this.#lastWatchdogTickAt, PING_INTERVAL_MS, now)) this.#watchdogTick(now);
  }

  /**
   * Sleep is judged first, because it ages both the registration's wait and the last pong without
   * any silence of the server.
   */
  #watchdogTick(now: number): void {
    const gap = now - this.#lastWatchdogTickAt;
    this.#lastWatchdogTickAt = now;
    if (gap > WATCHDOG_SLEPT_MS) {
      const seconds = Math.round(gap / 1000);
      console.info(`[MVMobileHost] veille de ${seconds} s — watchdog réarmé sans reconnexion`);
      // Otherwise the next tick could count the sleep as silence.
      this.#lastPongAt = now;
      this.#registration.verifierInscription(now, `réveil après ${seconds} s`);
    } else if (this.#registration.waitedMs(now) > REGISTER_ACK_TIMEOUT_MS) {
      this.#forcerReconnexion(
        now,
        `inscription sans accusé depuis ${REGISTER_ACK_TIMEOUT_MS} ms — reconnexion forcée`,
      );
    } else if (now - this.#lastPongAt > PONG_STALE_MS) {
      this.#forcerReconnexion(
        now,
        `aucun pong depuis ${PONG_STALE_MS} ms — reconnexion forcée (socket half-open)`,
      );
    }
  }

  #forcerReconnexion(now: number, why: string): void {
    console.warn(`[MVMobileHost] ${why}`);
    // Grants the reopened line a full 45 s, while forgetting the registration puts its wait back
    // to 0; without both, the next tick could force again.
    this.#lastPongAt = now;
    this.#registration.oublierInscription();
    try {
      this.#line.reopen();
    } catch (error) {
      console.warn('[MVMobileHost] reconnexion forcée échouée:', error);
    }
  }
}
