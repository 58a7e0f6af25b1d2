// One file on its way out: a viewer's upload, or what a host serves for a "get". It ends only when
// the receiver says that the file is saved.
import { ACK_TIMEOUT, messageOf, READ_ERROR, STALL_ERROR, STALL_ERROR_RESTRICTED } from './errors';
import { CHUNK_SIZE } from './flow';
import { type Lane, type Standing, stoppedBy, type Transfer } from './Lane';
import { offsetInside, type TransferMessage } from './messages';
import { canResume } from './pause';
import type { SendIntent, TransferDirection } from './progress';
import { SendBrakes } from './SendBrakes';

const RESUME_ASK_TIMEOUT_MS = 3000;

/** The time a receiver gets to save a file: a second for every 30 KiB, within limits. */
function ackDeadlineMs(size: number): number {
  return Math.min(Math.max(Math.ceil(size / 30_720) * 1000, 90_000), 600_000);
}

export class Send implements Transfer {
  readonly id: string;
  readonly isSending = true;
  readonly canBeStopped = true;
  readonly #lane: Lane;
  readonly #direction: TransferDirection;
  readonly #brakes: SendBrakes;
  #file: SendIntent;
  #stage: 'preparing' | 'streaming' | 'confirming' = 'preparing';
  #sent = 0;
  #settleAsk: ((offset: number) => void) | null = null;

  /** A viewer's upload; one that is resumed first asks how much the host has kept. */
  static upload(lane: Lane, intent: SendIntent, isResumed: boolean): Promise<void> {
    const send = new Send(lane, intent, 'upload');
    return send.#run(async () => (isResumed ? send.#askPeerOffset() : 0));
  }

  static serve(lane: Lane, id: string, path: string, offset?: number): Promise<void> {
    const send = new Send(lane, { id, localPath: path, filename: '', size: 0 }, 'download');
    return send.#run(async () => {
      const { name, size } = await lane.deps.invoke('get_file_info', { path });
      send.#file = { id, localPath: path, filename: name, size };
      return offsetInside(size, offset);
    });
  }

  private constructor(lane: Lane, file: SendIntent, direction: TransferDirection) {
    this.id = file.id;
    this.#lane = lane;
    this.#file = file;
    this.#direction = direction;
    this.#brakes = new SendBrakes(lane, {
      isRunning: () => this.#isRunning,
      onStall: () =>
        this.#giveUp(lane.deps.isLocallyRestricted?.() ? STALL_ERROR_RESTRICTED : STALL_ERROR),
    });
  }

  get hasBegun(): boolean {
    return this.#stage !== 'preparing';
  }

  get standing(): Standing {
    const { filename, size } = this.#file;
    return { filename, direction: this.#direction, bytesTransferred: this.#sent, totalBytes: size };
  }

  hear(message: TransferMessage): void {
    if (message.t === 'rhas') this.#settleAsk?.(offsetInside(this.#file.size, message.offset));
    else if (message.t === 'rcvd' && this.hasBegun) this.#brakes.noteAck(message.bytes);
    else if (message.t === 'done' && this.#stage === 'confirming') {
      this.#lane.clearActive(this, { status: 'completed', savedPath: message.savedPath });
      this.wake();
    }
  }

  stop(error?: string): void {
    const isWithHost = this.#stage === 'confirming' && this.#direction === 'upload';
    if (isWithHost) this.#lane.unconfirmed.set(this.id, this);
    this.#lane.clearActive(this, stoppedBy(error));
    this.wake();
    this.#settleAsk?.(0);
  }

  interrupt(reason: string): void {
    if (this.#direction === 'upload') {
      const { deps, pausedHere } = this.#lane;
      deps.onSendInterrupted?.({ ...this.#file, paused: pausedHere });
    }
    this.stop(reason);
  }

  wake(): void {
    this.#brakes.wakeSendLoop();
  }

  get #isRunning(): boolean {
    return this.#lane.holds(this);
  }

  async #run(findOffset: () => Promise<number>): Promise<void> {
    const lane = this.#lane;
    const startedAt = Date.now();
    lane.take(this);
    try {
      const offset = await findOffset();
      if (this.#isRunning) await this.#streamFile(offset);
      if (this.#isRunning) await this.#finish();
    } catch (failure) {
      if (this.#isRunning) lane.sendCtrlSafe({ t: 'err', id: this.id, error: messageOf(failure) });
      this.stop(messageOf(failure));
    }
    const outcome = this.#stage === 'confirming' ? 'remis' : 'interrompu';
    const amount = `${this.#sent}/${this.#file.size} bytes in ${Date.now() - startedAt} ms`;
    lane.deps.log?.(`[files] ${this.id} ${outcome}: ${amount}, ${this.#brakes.summary}`);
  }

  #askPeerOffset(): Promise<number> {
    const { id, filename, size, destDir } = this.#file;
    return new Promise((resolve) => {
      this.#settleAsk = resolve;
      this.#lane.deadline.arm(RESUME_ASK_TIMEOUT_MS, () => resolve(0));
      try {
        this.#lane.sendCtrl({ t: 'rask', id, name: filename, size, destDir });
      } catch {
        resolve(0);
      }
    });
  }

  async #streamFile(start: number): Promise<void> {
    const lane = this.#lane;
    const { id, localPath: path, filename, size, destDir } = this.#file;
    lane.deadline.clear();
    this.#stage = 'streaming';
    this.#sent = start;
    lane.deps.log?.(`[files] ${id} ${this.#direction}: sending ${size} bytes from ${start}`);
    lane.sendCtrl({ t: 'begin', id, name: filename, size, destDir, offset: start || undefined });
    if (canResume(lane.pause)) {
      // Before the "begin" the receiver knew no transfer that it could have paused.
      lane.sendCtrlSafe({ t: 'pause', id });
      lane.report(this);
    }

    while (this.#sent < size) {
      await this.#brakes.beforeChunk(this.#sent, start);
      if (!this.#isRunning) return;
      const offset = this.#sent;
      const chunk = await lane.deps.invoke('ft_read_chunk', { path, offset, len: CHUNK_SIZE });
      await this.#brakes.waitWhilePaused();
      if (!this.#isRunning) return;
      if (chunk.length === 0) return this.#giveUp(READ_ERROR);
      lane.deps.send(
        chunk.length === chunk.buffer.byteLength ? chunk.buffer : chunk.slice().buffer,
      );
      this.#sent += chunk.length;
      this.#reportDelivered();
    }
  }

  async #finish(): Promise<void> {
    const { id, size } = this.#file;
    this.#stage = 'confirming';
    this.#lane.sendCtrl({ t: 'end', id });
    await this.#brakes.reportDrain(size, () => this.#reportDelivered());
    if (!this.#isRunning) return;
    this.#lane.deadline.arm(ackDeadlineMs(size), () => this.stop(ACK_TIMEOUT));
    this.#lane.report(this);
  }

  #reportDelivered(): void {
    this.#lane.report(this, { bytesTransferred: this.#brakes.delivered(this.#sent) });
  }

  #giveUp(error: string): void {
    this.#lane.sendCtrlSafe({ t: 'cancel', id: this.id });
    this.#sent = this.#brakes.delivered(this.#sent);
    this.stop(error);
  }
}
