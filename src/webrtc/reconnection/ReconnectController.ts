// The ladder of attempts that follows a lost connection.

const RECONNECT_DELAYS_MS = [1000, 2000, 5000, 10_000, 20_000, 30_000, 60_000];

/** How long an attempt may take to bring the connection up. */
export const WATCHDOG_MS = 5000;

const LADDER_MS =
  RECONNECT_DELAYS_MS.reduce((sum, delay) => sum + delay, 0) +
  WATCHDOG_MS * (RECONNECT_DELAYS_MS.length + 1);

/** How long an attempt waits for the signalling server: as long as a whole ladder would take. */
export const SIGNALING_WAIT_BUDGET_MS = LADDER_MS;

/** How long a lost session tries to come back, where the signalling server is away at first. */
export const LONGEST_RECONNECTION_MS = SIGNALING_WAIT_BUDGET_MS + LADDER_MS;

type ReconnectStep =
  { kind: 'iceRestart' } | { kind: 'fullReconnect'; delayMs: number } | { kind: 'abandon' };

export class ReconnectController {
  attempt = 0;

  nextStep(): ReconnectStep {
    if (this.attempt === 0) {
      this.attempt = 1;
      return { kind: 'iceRestart' };
    }
    const delayMs = RECONNECT_DELAYS_MS[this.attempt - 1];
    if (delayMs === undefined) return { kind: 'abandon' };
    this.attempt += 1;
    return { kind: 'fullReconnect', delayMs };
  }

  reset(): void {
    this.attempt = 0;
  }

  /** Keeps the last step for later, however often the one before it has to be taken. */
  keepStep(): void {
    this.attempt = Math.min(this.attempt, RECONNECT_DELAYS_MS.length - 1);
  }

  /** Uses the ladder up: the next step gives up. */
  epuiser(): void {
    this.attempt = RECONNECT_DELAYS_MS.length + 1;
  }
}
