// A download from its "get" until the host's "begin".
import { BEGIN_TIMEOUT, messageOf } from './errors';
import { type Lane, type Standing, stoppedBy, type Transfer } from './Lane';
import { nextRequestId } from './messages';
import type { PartialTransfer } from './progress';

const BEGIN_TIMEOUT_MS = 30_000;

type RequestedFile = {
  remotePath: string;
  filename: string;
  destDir?: string;
  resume?: PartialTransfer;
};

export class DownloadRequest implements Transfer {
  readonly id: string;
  readonly file: RequestedFile;
  readonly hasBegun = false;
  readonly isSending = false;
  readonly canBeStopped = true;
  readonly #lane: Lane;
  #isAsked = false;
  #hasExpired = false;

  constructor(lane: Lane, file: RequestedFile) {
    this.id = file.resume?.id ?? nextRequestId();
    this.file = file;
    this.#lane = lane;
  }

  /** A "begin" that comes too late is still taken, if nothing else was started since. */
  get isWanted(): boolean {
    return this.#lane.holds(this) || (this.#hasExpired && !this.#lane.transfer);
  }

  get standing(): Standing {
    const { filename, resume } = this.file;
    return {
      filename,
      direction: 'download',
      bytesTransferred: resume?.bytes ?? 0,
      totalBytes: resume?.total ?? 0,
    };
  }

  /** Throws when the host cannot be asked. */
  start(): void {
    const lane = this.#lane;
    lane.take(this);
    if (this.file.resume?.paused) {
      lane.applyPause({ t: 'request', origin: 'local', immediate: true });
      lane.report(this);
    } else {
      this.#ask();
    }
  }

  /** One that was cut while the user had paused it asks only once that pause is lifted. */
  wake(): void {
    if (this.#isAsked || this.#lane.pausedHere) return;
    try {
      this.#ask();
    } catch {
      // Its last line has said so.
    }
  }

  #ask(): void {
    const lane = this.#lane;
    const { remotePath, resume } = this.file;
    this.#isAsked = true;
    lane.deadline.arm(BEGIN_TIMEOUT_MS, () => {
      this.#hasExpired = true;
      this.interrupt(BEGIN_TIMEOUT);
    });
    lane.report(this);
    try {
      lane.sendCtrl({
        t: 'get',
        id: this.id,
        path: remotePath,
        offset: resume?.bytes || undefined,
      });
    } catch (failure) {
      // The channel was found closed, and this will be asked for on the next.
      if (!lane.holds(this)) return;
      this.stop(messageOf(failure));
      throw failure;
    }
    lane.deps.log?.(`[files] ${this.id}: download asked from ${resume?.bytes ?? 0}`);
  }

  hear(): void {
    // What still comes of an earlier attempt under this identifier means nothing to this one.
  }

  stop(error?: string): void {
    this.#lane.clearActive(this, stoppedBy(error));
  }

  interrupt(reason: string): void {
    const { deps, pausedHere } = this.#lane;
    const { id, file } = this;
    const { remotePath, filename, destDir } = file;
    const nothing = { id, filename, path: '', bytes: 0, total: 0, remotePath, destDir };
    this.stop(reason);
    deps.onPartial?.({ ...(file.resume ?? nothing), paused: pausedHere });
  }
}
