// A file on its way from the computer to a viewer.
import type { File } from '../inside/FileTree.ts';
import { bytesOf } from './bytesOf.ts';
import { type FileLine, Transfer } from './Transfer.ts';

const CHUNK = 64 * 1024;
const MOST_WAITING = 1024 * 1024;
const MOST_UNCONFIRMED = 8 * 1024 * 1024;
const BUSY_LOOK_MS = 2;
const IDLE_LOOK_MS = 20;
/** A channel that closes takes with it what is still on the way. */
const ARRIVAL_MS = 200;

export class Download extends Transfer {
  readonly #file: File;
  /** Null while the viewer has confirmed nothing: some never do. */
  #confirmed: number | null = null;
  #timer: NodeJS.Timeout | undefined;
  #isSent = false;

  constructor(line: FileLine, id: string, path: string, file: File, offset: number) {
    const { name, size } = file;
    // Only an offset inside the file resumes: of 1000 bytes, 400.7 starts at 400, while 1000 or
    // more starts again at 0.
    const from = offset > 0 && offset < size ? Math.floor(offset) : 0;
    super(line, { id, direction: 'download', path, size, from });
    this.#file = file;
    this.say('begin', { name, size, offset: from || undefined });
    this.#sendOn();
  }

  confirm(bytes: number): void {
    // The number is a total, not an addition, and a smaller one that comes late doesn't lower it.
    this.#confirmed = Math.max(this.#confirmed ?? 0, bytes);
  }

  /** The viewer says that it has saved the file. */
  complete(): void {
    if (this.#isSent) this.end('done');
  }

  protected release(): void {
    clearTimeout(this.#timer);
  }

  #sendOn(): void {
    const { line, record } = this;
    const last = Math.max(0, record.size - line.options.shortBy);
    const isHeld = record.pausedBy !== null || line.options.files === 'silent';
    // While held, nothing is sent, but the timer keeps looking every 20 ms, so a resume needs no
    // call of its own.
    const until = isHeld ? 0 : Math.min(last, this.allowance(), this.dropsAt);
    while (record.bytes < until && this.#hasRoom()) {
      const chunk = bytesOf(this.#file, record.bytes, Math.min(CHUNK, until - record.bytes));
      line.send(chunk);
      record.bytes += chunk.length;
    }
    if (record.bytes >= this.dropsAt) {
      // Looks again every 200 ms while the line still has bytes waiting, and drops 200 ms after a
      // look that finds none.
      const next = line.waiting() > 0 ? () => this.#sendOn() : () => this.drop();
      this.#timer = setTimeout(next, ARRIVAL_MS);
    } else if (record.bytes >= last && !isHeld) {
      // No timer follows: from here the transfer waits for complete(), which does nothing before
      // this point.
      this.#isSent = true;
      this.say('end');
    } else {
      const wait = record.bytes < until ? BUSY_LOOK_MS : IDLE_LOOK_MS;
      this.#timer = setTimeout(() => this.#sendOn(), wait);
    }
  }

  #hasRoom(): boolean {
    const { bytes } = this.record;
    // With nothing confirmed this is 0, so only the line's own queue limits the sending. At 9 MiB
    // sent and 2 confirmed it is 7, still below 8.
    const unconfirmed = bytes - (this.#confirmed ?? bytes);
    return unconfirmed < MOST_UNCONFIRMED && this.line.waiting() < MOST_WAITING;
  }
}
