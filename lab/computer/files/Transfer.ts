// What a download and an upload have in common: their record, their pause, and the brakes and faults
// that a test chose.
import type { TransferRecord } from '../control.ts';
import type { ComputerOptions } from '../options.ts';

/** A viewer's "file" channel, as a transfer uses it. */
export interface FileLine {
  readonly options: ComputerOptions;
  say(message: { t: string; id: string } & Record<string, unknown>): void;
  send(chunk: Uint8Array): void;
  /** The bytes that have not left yet. */
  waiting(): number;
  /** Closes the channel or the whole connection. */
  drop(): void;
}

export abstract class Transfer {
  readonly record: TransferRecord;
  protected readonly line: FileLine;
  #allowed: number;
  #allowedAt = performance.now();

  constructor(line: FileLine, record: Omit<TransferRecord, 'bytes' | 'state' | 'pausedBy'>) {
    this.line = line;
    this.record = { ...record, bytes: record.from, state: 'running', pausedBy: null };
    this.#allowed = record.from;
  }

  get isRunning(): boolean {
    return this.record.state === 'running';
  }

  /** A pause is lifted only by whoever made it. */
  setPaused(by: 'viewer' | 'computer', isPaused: boolean): void {
    if (this.record.pausedBy !== (isPaused ? null : by)) return;
    this.record.pausedBy = isPaused ? by : null;
    if (by === 'computer') this.say(isPaused ? 'pause' : 'resume');
  }

  end(state: Exclude<TransferRecord['state'], 'running'>): void {
    if (!this.isRunning) return;
    this.record.state = state;
    this.record.pausedBy = null;
    this.release();
  }

  fail(error: string): void {
    if (this.isRunning) this.say('err', { error });
    this.end('failed');
  }

  /** Lets go of what the transfer held, once its record says how it ended. */
  protected abstract release(): void;

  protected say(t: string, fields: object = {}): void {
    this.line.say({ t, id: this.record.id, ...fields });
  }

  /** Up to which byte the transfer may have come by now. Standing still saves up nothing. */
  protected allowance(): number {
    const { fileBytesASecond, holdAtByte } = this.line.options;
    const now = performance.now();
    const gained = ((now - this.#allowedAt) / 1000) * (fileBytesASecond ?? 0);
    this.#allowedAt = now;
    const { bytes, size } = this.record;
    this.#allowed = Math.min(this.#allowed + gained, bytes + (fileBytesASecond ?? 0) / 4);
    return Math.min(
      holdAtByte ?? size,
      fileBytesASecond === null ? size : Math.ceil(this.#allowed),
    );
  }

  /** The byte at which the channel is to be dropped, if this transfer comes by it. */
  protected get dropsAt(): number {
    const { dropAtByte } = this.line.options;
    const { from, size } = this.record;
    const isAhead = dropAtByte !== null && dropAtByte >= from && dropAtByte <= size;
    return isAhead ? dropAtByte : Number.POSITIVE_INFINITY;
  }

  /** It happens once, so that the viewer can finish afterwards. */
  protected drop(): void {
    this.line.options.dropAtByte = null;
    this.end('interrupted');
    this.line.drop();
  }
}
