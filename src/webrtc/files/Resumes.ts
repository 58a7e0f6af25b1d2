// The download and the upload that wait to go on, from one channel to the next. Each carries out what
// its rules decide, and writes the lines that no engine writes: waiting, given up, cancelled.
import { RESUME_GAVE_UP, SEND_RESUME_GAVE_UP } from '#/files/engine/errors';
import type { FileTransferProgress, PartialTransfer, SendIntent } from '#/files/engine/progress';
import {
  INITIAL_RESUME_STATE,
  INITIAL_SEND_RESUME_STATE,
  type ResumeEvent,
  reduceResume,
  reduceSendResume,
  type SendResumeEvent,
} from '#/files/engine/resume';
import type { FileLink } from './FileLink';

type Emit = (line: FileTransferProgress) => void;
type Outcome = Pick<FileTransferProgress, 'status' | 'error' | 'resumePending' | 'paused'>;

const waiting = ({ paused }: { paused?: true }): Outcome => ({
  status: 'failed',
  resumePending: true,
  paused,
});
const CANCELLED: Outcome = { status: 'cancelled' };

export class DownloadResume {
  readonly #emit: Emit;
  readonly #discard: (path: string) => void;
  #resumeState = INITIAL_RESUME_STATE;
  /** The channel on which the host has left a resumed download without a byte. To ask once more there
   * could bring two answers to one request, so the part waits for the next. */
  #silentLink: FileLink | null = null;

  constructor(emit: Emit, discard: (path: string) => void) {
    this.#emit = emit;
    this.#discard = discard;
  }

  rememberPartial(partial: PartialTransfer, link: FileLink): void {
    // A host that sends nothing at all on an open channel has been waited for long enough.
    if (!link.isClosed && partial.bytes === 0) {
      this.#applyResume({ t: 'giveUp', id: partial.id }, true);
      return;
    }
    const before = this.#resumeState.pending?.partial;
    const hasGrown = before?.path !== partial.path || partial.bytes > before.bytes;
    this.#silentLink = link.isClosed || hasGrown ? null : link;
    this.#applyResume({ t: 'partial', partial, peerId: link.hostId });
    if (this.#resumeState.pending?.partial === partial) {
      this.#emitResumeLine(partial, waiting(partial));
    }
  }

  tryOn(link: FileLink): void {
    // An attempt that was cut counts as running until its bytes are on disk and remembered anew.
    if (this.#resumeState.pending?.activeId !== undefined || link === this.#silentLink) return;
    const partial = this.#applyResume({ t: 'ready', peerId: link.hostId });
    if (!partial?.remotePath) return;
    this.#applyResume({ t: 'launched', id: partial.id });
    try {
      link.engine.download(partial.remotePath, partial.filename, partial.destDir, partial);
    } catch (error) {
      console.warn('[WebRTC] reprise de transfert impossible :', error);
    }
  }

  /** A download has ended for good. `isTold` when its last line already says all there is to say. */
  settle({ id, status }: FileTransferProgress, isTold: boolean): void {
    this.#applyResume({ t: status === 'completed' ? 'completed' : 'giveUp', id }, isTold);
  }

  cancel(): boolean {
    const { pending } = this.#resumeState;
    if (!pending || pending.activeId !== undefined) return false;
    this.#applyResume({ t: 'reset' }, true);
    this.#emitResumeLine(pending.partial, CANCELLED);
    return true;
  }

  reset(): void {
    this.#applyResume({ t: 'reset' });
  }

  #applyResume(event: ResumeEvent, isQuiet = false): PartialTransfer | undefined {
    const { state, discard, resume } = reduceResume(this.#resumeState, event);
    this.#resumeState = state;
    if (discard) this.#discard(discard.path);
    if (discard && !isQuiet)
      this.#emitResumeLine(discard, { status: 'failed', error: RESUME_GAVE_UP });
    return resume;
  }

  #emitResumeLine({ id, filename, bytes, total }: PartialTransfer, outcome: Outcome): void {
    const amount = { bytesTransferred: bytes, totalBytes: total };
    this.#emit({ id, filename, direction: 'download', ...amount, ...outcome });
  }
}

const SEND_GIVEN_UP: Outcome = { status: 'failed', error: SEND_RESUME_GAVE_UP };

export class UploadResume {
  readonly #emit: Emit;
  #sendResumeState = INITIAL_SEND_RESUME_STATE;

  constructor(emit: Emit) {
    this.#emit = emit;
  }

  rememberSend(intent: SendIntent, link: FileLink): void {
    const displaced = this.#sendResumeState.pending?.intent;
    this.#applySendResume({ t: 'interrupted', intent, peerId: link.hostId });
    if (displaced && displaced.id !== intent.id) this.#emitSendResumeLine(displaced, SEND_GIVEN_UP);
  }

  /** The engine's last line of an upload that it has just handed to `rememberSend`, as shown. */
  markCut(line: FileTransferProgress): FileTransferProgress {
    const { pending } = this.#sendResumeState;
    return { ...line, ...(pending ? waiting(pending.intent) : SEND_GIVEN_UP) };
  }

  tryOn(link: FileLink): void {
    const pending = this.#sendResumeState.pending?.intent;
    const { gaveUp, resume } = this.#applySendResume({ t: 'ready', peerId: link.hostId });
    if (gaveUp && pending) this.#emitSendResumeLine(pending, SEND_GIVEN_UP);
    if (!resume) return;
    this.#applySendResume({ t: 'launched', id: resume.id });
    link.engine
      .upload(resume.localPath, resume.filename, resume.size, resume.destDir, resume.id)
      .catch((error) => console.warn('[WebRTC] reprise d envoi impossible :', error));
    if (resume.paused) link.engine.pauseTransfer();
  }

  note({ id, status, bytesTransferred }: FileTransferProgress): void {
    if (status === 'completed') this.#applySendResume({ t: 'completed', id });
    else if (status !== 'active') this.#applySendResume({ t: 'giveUp', id });
    else if (bytesTransferred > 0) this.#applySendResume({ t: 'progress', id });
  }

  /** The session in which it could have gone on is over. */
  giveUp(): void {
    const { pending } = this.#sendResumeState;
    this.reset();
    if (pending) this.#emitSendResumeLine(pending.intent, SEND_GIVEN_UP);
  }

  cancel(): boolean {
    const { pending } = this.#sendResumeState;
    if (!pending || pending.activeId !== undefined) return false;
    this.reset();
    this.#emitSendResumeLine(pending.intent, CANCELLED);
    return true;
  }

  reset(): void {
    this.#applySendResume({ t: 'reset' });
  }

  #applySendResume(event: SendResumeEvent) {
    const step = reduceSendResume(this.#sendResumeState, event);
    this.#sendResumeState = step.state;
    return step;
  }

  #emitSendResumeLine({ id, filename, size }: SendIntent, outcome: Outcome): void {
    const amount = { bytesTransferred: 0, totalBytes: size };
    this.#emit({ id, filename, direction: 'upload', ...amount, ...outcome });
  }
}
