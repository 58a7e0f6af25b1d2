// The disk's side of a receive: gathers chunks into batches and runs the file commands one after
// the other, so that receiving never waits for the disk and nothing overtakes a write.
import type { Binary } from '#/common/binary';
import type { CommandArgs, FileInvoke, KeptFile } from './fileCommands';

const WRITE_BATCH_BYTES = 1024 * 1024;

export function joinChunks(chunks: readonly Uint8Array[], length: number): Uint8Array<ArrayBuffer> {
  const joined = new Uint8Array(length);
  let at = 0;
  for (const chunk of chunks) {
    joined.set(chunk, at);
    at += chunk.length;
  }
  return joined;
}

/** Bytes are written at one go. Text that ends in the midst of three bytes can't be joined. */
function toWrite(chunks: readonly Binary[], length: number): readonly Binary[] {
  const areBytes = chunks.every((chunk) => chunk instanceof Uint8Array);
  return areBytes ? [joinChunks(chunks, length)] : chunks;
}

type Listener = {
  onWritten(): void;
  /** The file could not be opened, or a batch not written. May be told more than once. */
  onFailed(failure: unknown): void;
};

export class BatchWriter {
  /** Gives the file's name, or fails. */
  readonly #opened: Promise<string>;
  readonly #invoke: FileInvoke;
  readonly #transferId: string;
  readonly #listener: Listener;
  /** Once a step has failed, the chain stays failed and no later batch is written. */
  #writeChain: Promise<unknown>;
  #pending: Binary[] = [];
  #pendingBytes = 0;
  #queuedBytes = 0;
  #discarding = false;

  constructor(invoke: FileInvoke, file: CommandArgs<'ft_open_write'>, listener: Listener) {
    this.#invoke = invoke;
    this.#transferId = file.transferId;
    this.#listener = listener;
    this.#opened = invoke('ft_open_write', file);
    this.#opened.catch(listener.onFailed);
    this.#writeChain = this.#opened;
  }

  /** How many bytes wait for the disk. */
  get backlog(): number {
    return this.#queuedBytes;
  }

  add(chunk: Binary): void {
    this.#pending.push(chunk);
    this.#pendingBytes += chunk.length;
    if (this.#pendingBytes >= WRITE_BATCH_BYTES) this.#flushPending();
  }

  /** Fails when any of it could not be written. */
  async writeAll(): Promise<void> {
    this.#flushPending();
    await this.#writeChain;
  }

  /** Gives where the file was saved. */
  async close(): Promise<string> {
    return (await this.#invoke('ft_close_write', { transferId: this.#transferId })) || this.#opened;
  }

  /** Keeps what could be written, if anything. */
  async suspend(total: number): Promise<KeptFile | null> {
    await this.writeAll().catch(() => {});
    try {
      return await this.#invoke('ft_suspend_write', { transferId: this.#transferId, total });
    } catch {
      await this.abort();
      return null;
    }
  }

  /** Removes what was written. Never fails. */
  async abort(): Promise<void> {
    this.#discarding = true;
    this.#pending = [];
    await this.#writeChain.catch(() => {});
    await this.#invoke('ft_abort_write', { transferId: this.#transferId }).catch(() => {});
  }

  #flushPending(): void {
    const chunks = this.#pending;
    const length = this.#pendingBytes;
    if (length === 0) return;
    this.#pending = [];
    this.#pendingBytes = 0;
    this.#queuedBytes += length;
    this.#writeChain = this.#writeChain.then(async () => {
      for (const data of toWrite(chunks, length)) {
        if (this.#discarding) return;
        await this.#invoke('ft_write_chunk', { transferId: this.#transferId, data });
      }
    });
    this.#writeChain.then(() => {
      this.#queuedBytes -= length;
      this.#listener.onWritten();
    }, this.#listener.onFailed);
  }
}
