// The one who knows whether Android may be asked for the screen again now. Its question covers the app, and
// doesn't show from behind other apps.
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { apiLevel } from '#/platform/device/deviceFacts';

const FIRST_LEVEL_SHOWING_IN_FRONT_ONLY = 29;
/** The app comes back to the front this soon after the question's answer. A later return is its user's. */
const CLOSING_MS = 1000;
/** Whoever has refused to show the screen gets this long to reach Stop, which the question covers, before a
 * viewer's next request brings it again. */
const LEFT_ALONE_MS = 10_000;

const isWithin = (milliseconds: number, since: number) =>
  Math.abs(Date.now() - since) < milliseconds;

export class CaptureReauthRetryGate {
  #isAsking = false;
  #isCovered = false;
  #settledAt = Number.NEGATIVE_INFINITY;
  /** What Android's last question failed with, if it was the user's no. */
  #refusal: unknown = null;

  /** Settles once the question would be seen, or `life` has ended. */
  untilSeen(life: AbortSignal): Promise<void> {
    return new Promise((resolve) => {
      const showsFromBehind = apiLevel !== null && apiLevel < FIRST_LEVEL_SHOWING_IN_FRONT_ONLY;
      const isSeen = showsFromBehind || isAppActive();
      if (isSeen || life.aborted) return resolve();
      const stop = onAppActiveChange((active) => active && settle());
      const settle = () => {
        stop();
        resolve();
      };
      life.addEventListener('abort', settle);
    });
  }

  /** Where only a notice reaches them. Over Android's question none may lie: a tap on it would bring the app
   * to the front, which closes the question as a refusal. */
  get isUserElsewhere(): boolean {
    return !this.#isAsking && !isAppActive();
  }

  requestStarted(isInForeground: boolean): void {
    this.#isAsking = true;
    this.#isCovered = !isInForeground;
    this.#refusal = null;
  }

  requestSettled(): void {
    this.#isAsking = false;
    this.#settledAt = Date.now();
  }

  refused(error: unknown): void {
    this.#refusal = error;
  }

  /** To be called for a viewer. Fails as the user's last refusal did. */
  respectRefusal(): void {
    if (this.#refusal && isWithin(LEFT_ALONE_MS, this.#settledAt)) throw this.#refusal;
  }

  onBackground(): void {
    if (this.#isAsking) this.#isCovered = true;
  }

  /** Whether it is the user who comes back. Asking again as the question closes would keep one who says no
   * from ever reaching Stop. */
  onForeground(): boolean {
    const isClosing = this.#isCovered && (this.#isAsking || isWithin(CLOSING_MS, this.#settledAt));
    this.#isCovered = false;
    if (!isClosing) this.#refusal = null;
    return !isClosing;
  }
}
