// One file on its way in, from its "begin": a viewer's download, or an upload that reaches a host.
// It is saved whole or not at all; only a cut or a silent peer leaves a part, to go on from.
import type { Binary } from '#/common/binary';
import { Timer } from '#/common/Timer';
import { BatchWriter } from './BatchWriter';
import { messageOf, RECV_STALL_ERROR, RESUME_MISMATCH_ERROR, shortFileError } from './errors';
import { MAX_IN_FLIGHT_BYTES, shouldAck } from './flow';
import { type Lane, type Standing, stoppedBy, type Transfer } from './Lane';
import type { BeginMessage, TransferMessage } from './messages';
import { isEffectivelyPaused } from './pause';
import { canAskAgain, keepForIncomingResume, type PartialTransfer } from './progress';

const RECV_POLL_MS = 5000;
const RECV_STALL_TICKS = 12;
/** With more than this waiting for the disk, nothing is acknowledged, and that stops the sender. */
const MAX_BACKLOG_BYTES = MAX_IN_FLIGHT_BYTES;

/** What this side knows of a file before its "begin". */
export type ExpectedFile = Pick<PartialTransfer, 'filename' | 'remotePath' | 'destDir'> & {
  resume?: Pick<PartialTransfer, 'path' | 'bytes' | 'total'>;
};

export class Receive implements Transfer {
  readonly id: string;
  readonly hasBegun = true;
  readonly isSending = false;
  readonly #lane: Lane;
  readonly #file: ExpectedFile;
  readonly #total: number;
  readonly #watchdog = new Timer();
  /** Null before the file is opened, and once no more bytes are wanted. */
  #writer: BatchWriter | null = null;
  #received = 0;
  #acked = 0;
  #ackedAt = Date.now();

  static open(lane: Lane, { id, size, offset = 0 }: BeginMessage, file: ExpectedFile): void {
    const receive = new Receive(lane, id, size, file);
    lane.take(receive);
    if (offset === 0 || (file.resume?.bytes === offset && file.resume.total === size)) {
      receive.#start(offset);
    } else {
      lane.sendCtrlSafe({ t: 'cancel', id });
      receive.stop(RESUME_MISMATCH_ERROR);
    }
  }

  private constructor(lane: Lane, id: string, total: number, file: ExpectedFile) {
    this.id = id;
    this.#lane = lane;
    this.#total = total;
    this.#file = file;
  }

  get canBeStopped(): boolean {
    return this.#writer !== null;
  }

  get standing(): Standing {
    return {
      filename: this.#file.filename,
      direction: 'download',
      bytesTransferred: this.#received,
      totalBytes: this.#total,
    };
  }

  takeChunk(chunk: Binary): void {
    if (!this.#writer) return;
    this.#received += chunk.length;
    this.#writer.add(chunk);
    this.#ackWhenDue();
    this.#lane.report(this);
  }

  hear(message: TransferMessage): void {
    if (message.t === 'end') void this.#finish();
  }

  stop(error?: string): void {
    void this.#stopReceiving()?.abort();
    this.#lane.clearActive(this, stoppedBy(error));
  }

  interrupt(reason: string): void {
    // A download that lacks only its "end" is whole. An uploader may yet take its file back.
    if (this.#file.remotePath && this.#total > 0 && this.#received === this.#total) {
      void this.#finish();
      return;
    }
    const writer = this.#stopReceiving();
    if (!writer) return;
    void this.#keep(writer);
    this.#lane.clearActive(this, stoppedBy(reason));
  }

  #start(offset: number): void {
    const { filename, destDir, resume } = this.#file;
    const from = resume && { resumePath: resume.path, resumeOffset: offset };
    this.#received = offset;
    this.#acked = offset;
    this.#writer = new BatchWriter(
      this.#lane.deps.invoke,
      { transferId: this.id, filename, size: this.#total, destDir, ...from },
      {
        onWritten: () => this.#ackWhenDue(),
        onFailed: (failure) => {
          if (this.#writer) this.#fail(messageOf(failure));
        },
      },
    );
    this.#watch();
    this.#lane.report(this);
  }

  #ackWhenDue(): void {
    if (!this.#writer || this.#writer.backlog > MAX_BACKLOG_BYTES) return;
    if (shouldAck(this.#received, this.#acked, Date.now(), this.#ackedAt)) this.#ack();
  }

  #ack(): void {
    this.#acked = this.#received;
    this.#ackedAt = Date.now();
    this.#lane.sendCtrlSafe({ t: 'rcvd', id: this.id, bytes: this.#received });
  }

  #watch(): void {
    let lastSeen = this.#received;
    let idleTicks = 0;
    this.#watchdog.repeat(RECV_POLL_MS, () => {
      if (!this.#lane.isLineUp) {
        idleTicks = 0;
        return;
      }
      const bytesMoved = this.#received !== lastSeen;
      lastSeen = this.#received;
      this.#lane.applyPause({ t: 'tick', bytesMoved });
      idleTicks = bytesMoved || isEffectivelyPaused(this.#lane.pause) ? 0 : idleTicks + 1;
      if (idleTicks < RECV_STALL_TICKS) return;
      this.#lane.sendCtrlSafe({ t: 'cancel', id: this.id });
      this.interrupt(RECV_STALL_ERROR);
    });
  }

  async #finish(): Promise<void> {
    const writer = this.#stopReceiving();
    if (!writer) return;
    try {
      await writer.writeAll();
      if (this.#received < this.#total)
        throw new Error(shortFileError(this.#received, this.#total));
      if (this.#received > this.#acked) this.#ack();
      const savedPath = await writer.close();
      this.#lane.sendCtrlSafe({ t: 'done', id: this.id, savedPath });
      this.#lane.clearActive(this, { status: 'completed', savedPath });
    } catch (failure) {
      await writer.abort();
      this.#fail(messageOf(failure));
    }
  }

  #fail(error: string): void {
    this.#lane.sendCtrlSafe({ t: 'err', id: this.id, error });
    this.stop(error);
  }

  #stopReceiving(): BatchWriter | null {
    const writer = this.#writer;
    this.#writer = null;
    this.#watchdog.stop();
    return writer;
  }

  async #keep(writer: BatchWriter): Promise<void> {
    const { deps } = this.#lane;
    const { filename, remotePath, destDir } = this.#file;
    const paused = this.#lane.pausedHere;
    const kept = (await writer.suspend(this.#total)) ?? { path: '', bytes: 0 };
    const { id } = this;
    const partial = { id, filename, ...kept, total: this.#total, remotePath, destDir, paused };
    deps.log?.(`[files] ${this.id}: kept ${kept.bytes} of ${this.#total} bytes`);
    if (canAskAgain(partial)) deps.onPartial?.(partial);
    else if (keepForIncomingResume(partial)) deps.onIncomingPartial?.(partial);
    else if (kept.path) {
      await deps.invoke('ft_discard_partial', { path: kept.path }).catch(() => {});
    }
  }
}
