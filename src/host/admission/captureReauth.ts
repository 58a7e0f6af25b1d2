// A capture that could not be had for a viewer: why, and when Android's dialog is shown again.
import { asObject, asText } from '#/common/json';

/** "not_validated": the user refused the dialog, or closed it without an answer. */
type CaptureFailureKind = 'not_validated' | 'failed';

export function classifyCaptureFailure(error: unknown): CaptureFailureKind {
  const { name, message } = asObject(error) ?? {};
  return [name, message].includes('NotAllowedError') ? 'not_validated' : 'failed';
}

export function captureFailureLogLine(
  kind: CaptureFailureKind,
  viewerId: string,
  error: unknown,
): string {
  if (kind === 'not_validated') {
    return `[HOST] capture : boîte Android refusée ou refermée sans réponse (viewer ${viewerId}) — reproposée au retour de l’appli au premier plan`;
  }
  const message = asText(asObject(error)?.message) ?? String(error ?? '');
  return `[HOST] capture : ré-acquisition échouée (viewer ${viewerId})${message && ` — ${message}`}`;
}

/** The dialog itself sends the app to the background and brings it back. That return is not the
 * user's: asking again then would never end. */
export class CaptureReauthRetryGate {
  #inFlight = 0;
  #dialogBackground = false;
  #returnDuringRequest = false;

  requestStarted(isInForeground: boolean): void {
    this.#inFlight += 1;
    if (!isInForeground) this.#dialogBackground = true;
  }

  /** Gives whether to ask again now: the user came back while the requests were under way. */
  requestSettled(): boolean {
    this.#inFlight = Math.max(0, this.#inFlight - 1);
    if (this.#inFlight > 0) return false;
    const returned = this.#returnDuringRequest;
    this.#returnDuringRequest = false;
    return returned;
  }

  onBackground(): void {
    if (this.#inFlight > 0) this.#dialogBackground = true;
  }

  /** Gives whether to ask again now. */
  onForeground(): boolean {
    if (this.#dialogBackground) {
      this.#dialogBackground = false;
      return false;
    }
    if (this.#inFlight > 0) this.#returnDuringRequest = true;
    return this.#inFlight === 0;
  }
}
