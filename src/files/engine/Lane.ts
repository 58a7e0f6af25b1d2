// A file channel has one lane, and one transfer at a time holds it. The lane is all that a transfer
// knows of the engine: the way to the peer and to the files, its pause, its deadline, its lines.
import { ForegroundDeadline } from './clocks';
import { shownReason } from './errors';
import type { FileInvoke } from './fileCommands';
import type { DrainSubscriber } from './flow';
import type { FileMessage, TransferMessage } from './messages';
import {
  canResume,
  INITIAL_PAUSE_STATE,
  isEffectivelyPaused,
  isPausePending,
  type PauseEvent,
  type PauseState,
  reducePause,
} from './pause';
import type { FileTransferProgress, PartialTransfer, SendIntent } from './progress';

export type EngineDependencies = {
  /** May throw. */
  send(data: string | ArrayBuffer): void;
  invoke: FileInvoke;
  /** Only a host serves its files and takes uploads. */
  hostSide?: boolean;
  bufferedAmount?(): number;
  /** How many bytes the peer takes in one message, where that is known. */
  longestMessage?(): number | undefined;
  onBufferedAmountLow?: DrainSubscriber;
  onProgress?(line: FileTransferProgress): void;
  /** A download was cut, and what has come of it is kept. */
  onPartial?(partial: PartialTransfer): void;
  /** A peer's upload was cut, and its bytes are kept. May come after `dispose`. */
  onIncomingPartial?(partial: PartialTransfer): void;
  onSendInterrupted?(intent: SendIntent): void;
  log?(text: string): void;
  /** Whether the user's own restricted mode may be why the host takes nothing. */
  isLocallyRestricted?(): boolean;
};

/** Where a transfer stands. */
export type Standing = Pick<
  FileTransferProgress,
  'filename' | 'direction' | 'bytesTransferred' | 'totalBytes'
>;

type Outcome = Pick<FileTransferProgress, 'status' | 'error' | 'savedPath'>;

export interface Transfer {
  readonly id: string;
  readonly standing: Standing;
  /** False until its "begin". */
  readonly hasBegun: boolean;
  readonly isSending: boolean;
  /** False once all of a file is here: then it is saved whatever anybody says. */
  readonly canBeStopped: boolean;
  hear(message: TransferMessage): void;
  /** Ends it for good: as failed with an error, else as cancelled. Tells the peer nothing. */
  stop(error?: string): void;
  /** The channel is gone: ends it, and keeps what a later channel can go on from. */
  interrupt(reason: string): void;
  /** The pause was lifted, or the app's timers are about to stop: whoever waits looks again. */
  wake?(): void;
}

export class Lane {
  readonly deps: EngineDependencies;
  readonly deadline = new ForegroundDeadline();
  /** Uploads that were given up when all of them had left, by their IDs: the host may save them all the same. */
  readonly unconfirmed = new Map<string, Transfer>();
  #transfer: Transfer | null = null;
  #pause = INITIAL_PAUSE_STATE;
  #isInBackground = false;
  #isLineUp = true;

  constructor(deps: EngineDependencies) {
    this.deps = deps;
  }

  get transfer(): Transfer | null {
    return this.#transfer;
  }

  get pause(): PauseState {
    return this.#pause;
  }

  /** The user's own pause, as it is remembered with a transfer that is cut. */
  get pausedHere(): true | undefined {
    return canResume(this.#pause) || undefined;
  }

  get isInBackground(): boolean {
    return this.#isInBackground;
  }

  /** While the peer cannot be reached, its silence says nothing. */
  get isLineUp(): boolean {
    return this.#isLineUp;
  }

  followApp(isInBackground: boolean): void {
    this.#isInBackground = isInBackground;
    this.#setClock();
  }

  followLine(isUp: boolean): void {
    this.#isLineUp = isUp;
    this.#setClock();
  }

  /** A pause outlasts the step from a requested download to its receive. */
  take(transfer: Transfer): void {
    this.deadline.clear();
    this.#transfer = transfer;
  }

  /** Whoever resumes after a wait asks this first. */
  holds(transfer: Transfer): boolean {
    return this.#transfer === transfer;
  }

  /** For requests: a failure reaches the caller. */
  sendCtrl(message: FileMessage): void {
    this.deps.send(JSON.stringify(message));
  }

  /** For answers and reports. */
  sendCtrlSafe(message: FileMessage): void {
    try {
      this.sendCtrl(message);
    } catch {
      // The channel is gone, and its owner is about to say so.
    }
  }

  report(transfer: Transfer, differences?: Partial<FileTransferProgress>): void {
    if (!this.holds(transfer)) return;
    const line: FileTransferProgress = {
      id: transfer.id,
      ...transfer.standing,
      status: 'active',
      ...differences,
    };
    if (isEffectivelyPaused(this.#pause)) line.paused = true;
    if (isPausePending(this.#pause)) line.pausePending = true;
    this.deps.onProgress?.(line);
  }

  /** Frees the lane, then gives the last line, so that whoever hears it may start the next. */
  clearActive(transfer: Transfer, outcome?: Outcome): void {
    if (!this.holds(transfer)) return;
    this.#transfer = null;
    this.#pause = INITIAL_PAUSE_STATE;
    this.deadline.clear();
    if (outcome) this.deps.onProgress?.({ id: transfer.id, ...transfer.standing, ...outcome });
  }

  /** The host has saved a file for which nobody waits any more. */
  confirmLate(id: string, savedPath: string): void {
    const upload = this.unconfirmed.get(id);
    if (!upload) return;
    this.unconfirmed.delete(id);
    this.deps.onProgress?.({ id, ...upload.standing, status: 'completed', savedPath });
  }

  applyPause(event: PauseEvent): void {
    const transfer = this.#transfer;
    if (!transfer) return;
    const { state, notify, effect } = reducePause(this.#pause, event);
    this.#pause = state;
    if (notify) this.sendCtrlSafe({ t: notify, id: transfer.id });
    if (effect === 'running') transfer.wake?.();
    if (!effect || !transfer.hasBegun) return;
    this.report(transfer, effect === 'unsupported' ? { pauseUnsupported: true } : undefined);
  }

  #setClock(): void {
    if (this.#isLineUp && !this.#isInBackground) this.deadline.resume();
    else this.deadline.suspend();
  }
}

export function stoppedBy(error: string | undefined): Outcome {
  return error === undefined
    ? { status: 'cancelled' }
    : { status: 'failed', error: shownReason(error) };
}
