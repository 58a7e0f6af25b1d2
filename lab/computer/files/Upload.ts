// A file on its way from a viewer to the computer. The computer can slow it only by what it confirms.
import { parse } from 'node:path';
import type { Folder } from '../inside/FileTree.ts';
import type { FileDesk, Half } from './FileDesk.ts';
import { within } from './folders.ts';
import { type FileLine, Transfer } from './Transfer.ts';

const CONFIRM_BYTES = 4 * 1024 * 1024;
const CONFIRM_MS = 250;

type Target = { folder: Folder; path: string };

export class Upload extends Transfer {
  readonly #desk: FileDesk;
  readonly #half: Half;
  readonly #target: Target;
  /**
   * The tick confirms what the next chunk would not: a tail of less than 4 MiB, or bytes held back
   * until a test raises holdAtByte.
   */
  readonly #timer = setInterval(() => this.#confirm(), CONFIRM_MS);
  #isAllThere = false;

  constructor(line: FileLine, desk: FileDesk, half: Half, target: Target) {
    const { id, name, size, spool } = half;
    const path = within(target.path, name);
    super(line, { id, direction: 'upload', path, size, from: spool.length });
    this.#desk = desk;
    this.#half = half;
    this.#target = target;
  }

  take(chunk: Uint8Array): void {
    if (this.#isAllThere) return;
    const { spool } = this.#half;
    const { dropsAt } = this;
    // With dropsAt 200001 and a first chunk of 200002 bytes, the last byte is left out. Math.max
    // matters because subarray counts a negative end from the back of the chunk.
    spool.append(chunk.subarray(0, Math.max(0, dropsAt - spool.length)));
    if (spool.length >= dropsAt) {
      this.record.bytes = spool.length;
      this.drop();
    } else if (spool.length - this.record.bytes >= CONFIRM_BYTES) this.#confirm();
  }

  /** The viewer has sent its last byte. */
  finish(): void {
    this.#isAllThere = true;
    this.#confirm();
  }

  protected release(): void {
    clearInterval(this.#timer);
    const { state } = this.record;
    // The spool has one owner at a time: an interrupted upload hands it to the desk, a finished
    // one has already given it to the saved file, and otherwise it is discarded here.
    if (state === 'interrupted') this.#desk.keep(this.#half);
    else if (state !== 'done') this.#half.spool.discard();
  }

  #confirm(): void {
    const { record } = this;
    const { options } = this.line;
    if (options.files === 'silent') return;
    const { length } = this.#half.spool;
    const bytes = Math.min(length, this.allowance());
    if (bytes > record.bytes) {
      record.bytes = bytes;
      this.say('rcvd', { bytes });
    }
    // Saving waits until the confirmations have caught up. Surplus bytes are not waited for, as
    // the allowance never goes beyond the announced size.
    if (!this.#isAllThere || record.bytes < Math.min(length, record.size)) return;
    const arrived = Math.max(0, length - options.shortBy);
    if (arrived < record.size) this.fail(`Only ${arrived} of ${record.size} bytes arrived.`);
    else this.#save();
  }

  /** A name that is taken gets a number. */
  #save(): void {
    const { folder, path } = this.#target;
    const { spool } = this.#half;
    const { name: stem, ext } = parse(this.#half.name);
    let { name } = this.#half;
    // The search ignores case and runs at saving time, so it also sees files that came during the
    // upload. A second report.pdf becomes "report (1).pdf", the next "report (2).pdf".
    for (let copy = 1; this.#desk.disk.find(within(path, name)); copy += 1) {
      name = `${stem} (${copy})${ext}`;
    }
    const size = spool.length;
    folder.entries.push({ kind: 'file', name, modified: new Date(), size, content: '', spool });
    this.record.path = within(path, name);
    this.say('done', { savedPath: this.record.path });
    this.end('done');
  }
}
