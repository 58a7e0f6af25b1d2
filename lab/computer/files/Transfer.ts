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

  constructor(line: FileLine, record: Omit<TransferRecord, 'bytes' | 'state' | 'pausedBy'>) {
    this.line = line;
    this.record = { ...record, bytes: record.from, state: 'running', pausedBy: null };
  }

  get isRunning(): boolean {
    return this.record.state === 'running';
  }

  setPaused(isPaused: boolean): void {
    this.record.pausedBy = isPaused ? 'viewer' : null;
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

  /** Up to which byte the transfer may come. */
  protected allowance(): number {
    const { size } = this.record;
    return Math.min(this.line.options.holdAtByte ?? size, size);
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
