// Serves the "file" channel of one viewer: any number of questions about folders, and one transfer
// at a time. It shares nothing with the app's own engine, so that each checks the other.
import {
  asNumber,
  asObject,
  asText,
  type JsonObject,
  parseJson,
} from '../../../src/common/json.ts';
import { Spool } from '../inside/Spool.ts';
import { Download } from './Download.ts';
import type { FileDesk } from './FileDesk.ts';
import { DOWNLOADS, FileRefusal, list, makeFolder, roomFor } from './folders.ts';
import type { FileLine, Transfer } from './Transfer.ts';
import { Upload } from './Upload.ts';

const BUSY = 'Hôte occupé par un autre transfert';
const NOT_ALLOWED = 'Files are not allowed in this session.';

export class FileChannel {
  readonly #line: FileLine;
  readonly #desk: FileDesk;
  readonly #viewerId: string;
  /**
   * Stays set after the transfer has ended; the #transfer getter then gives undefined, which lets
   * the next one begin.
   */
  #latest: Transfer | undefined;
  #isAllowed = true;

  constructor(line: FileLine, desk: FileDesk, viewerId: string) {
    this.#line = line;
    this.#desk = desk;
    this.#viewerId = viewerId;
  }

  receive(message: string | Uint8Array): void {
    const transfer = this.#transfer;
    if (typeof message !== 'string') {
      // Bytes carry no id, so they belong to whichever upload is running and are dropped if there
      // is none.
      if (transfer instanceof Upload) transfer.take(message);
      return;
    }
    const fields = asObject(parseJson(message));
    const id = asText(fields?.id);
    if (!fields || id === undefined) return;
    // A word that doesn't steer the transfer goes on to #serve, so a question may reuse the
    // running transfer's id.
    if (transfer?.record.id === id && this.#steer(transfer, fields)) return;
    // When files are silent new requests get no answer, though a transfer that already runs is
    // still steered above.
    if (this.#line.options.files !== 'silent') this.#serve(id, fields);
  }

  allow(isAllowed: boolean): void {
    this.#isAllowed = isAllowed;
    // Stops what is running; later requests are refused in #attempt, which looks at the flag each
    // time.
    if (!isAllowed) this.#transfer?.fail(NOT_ALLOWED);
  }

  close(): void {
    this.#transfer?.end('interrupted');
  }

  get #transfer(): Transfer | undefined {
    return this.#latest?.isRunning ? this.#latest : undefined;
  }

  /** Gives false for what is no word about a running transfer. */
  #steer(transfer: Transfer, { t, bytes }: JsonObject): boolean {
    if (t === 'cancel') transfer.end('cancelled');
    else if (t === 'err') transfer.end('failed');
    else if (t === 'pause') transfer.setPaused(this.#line.options.heedsPause);
    else if (t === 'resume') transfer.setPaused(false);
    else if (t === 'rcvd' && transfer instanceof Download) transfer.confirm(asNumber(bytes) ?? 0);
    else if (t === 'done' && transfer instanceof Download) transfer.complete();
    else if (t === 'end' && transfer instanceof Upload) transfer.finish();
    else return false;
    return true;
  }

  #serve(id: string, request: JsonObject): void {
    const line = this.#line;
    const { disk } = this.#desk;
    const path = asText(request.path) ?? '';
    const name = asText(request.name) ?? '';
    switch (request.t) {
      case 'ls':
        // The permission and the folder are both looked at after the delay, so the answer shows
        // how things stand then.
        setTimeout(() => {
          this.#attempt(id, 'lserr', () => {
            line.say({ t: 'lsok', id, listing: list(disk, request) });
          });
        }, line.options.listingAfterMs);
        break;
      case 'mkdir':
        this.#attempt(id, 'mkdirerr', () => {
          line.say({ t: 'mkdirok', id, path: makeFolder(disk, path, name) });
        });
        break;
      case 'get':
        this.#attempt(id, 'err', () => this.#download(id, path, asNumber(request.offset) ?? 0));
        break;
      case 'rask': {
        const half = this.#desk.find(this.#announced(id, request));
        line.say({ t: 'rhas', id, offset: half?.spool.length ?? 0 });
        break;
      }
      case 'begin':
        this.#attempt(id, 'err', () => this.#upload(id, request));
        break;
    }
  }

  /**
   * Turns a FileRefusal into an answer of type t and throws any other error on. Only mkdirerr
   * carries the refusal's code.
   */
  #attempt(id: string, t: 'lserr' | 'mkdirerr' | 'err', work: () => void): void {
    try {
      if (!this.#isAllowed) throw new FileRefusal('denied', NOT_ALLOWED);
      work();
    } catch (error) {
      if (!(error instanceof FileRefusal)) throw error;
      const code = t === 'mkdirerr' ? error.code : undefined;
      this.#line.say({ t, id, error: error.message, code });
    }
  }

  #download(id: string, path: string, offset: number): void {
    if (this.#transfer) throw new FileRefusal('denied', BUSY);
    const file = this.#desk.disk.find(path);
    if (file?.kind !== 'file') throw new FileRefusal('invalid_name', `There is no file "${path}".`);
    // The checks come first because the constructor already says "begin" and starts to send.
    this.#begin(new Download(this.#line, id, path, file, offset));
  }

  #upload(id: string, request: JsonObject): void {
    const desk = this.#desk;
    const announced = this.#announced(id, request);
    const kept = desk.find(announced);
    const offset = Math.floor(asNumber(request.offset) ?? 0);
    // To resume, the offset must be exactly the length that was kept: with 5000 bytes kept, 5000
    // goes on and 4000 is cancelled. A busy channel also answers "cancel" here, not "err" as for a
    // download.
    if (this.#transfer || (offset > 0 && offset !== kept?.spool.length)) {
      this.#line.say({ t: 'cancel', id });
      return;
    }
    // Comes before the kept half is touched, so if roomFor throws, that half is still there for
    // another try. An empty destDir also means DOWNLOADS.
    const target = roomFor(desk.disk, asText(request.destDir) || DOWNLOADS, announced.name);
    // An upload that starts from 0 gives up the kept half and gets a new spool; one that resumes
    // takes the old spool over, and the check above ensures that there is one.
    if (kept && offset <= 0) desk.take(kept).discard();
    const spool = kept && offset > 0 ? desk.take(kept) : new Spool();
    this.#begin(new Upload(this.#line, desk, { ...announced, spool }, target));
  }

  #announced(id: string, { name, size }: JsonObject) {
    // "rask" and "begin" build the same description here, so the offset told for the one fits the
    // half found for the other. The viewer's id comes from the channel, not from the message.
    return { viewerId: this.#viewerId, id, name: asText(name) ?? '', size: asNumber(size) ?? 0 };
  }

  #begin(transfer: Transfer): void {
    this.#latest = transfer;
    // The desk's list gets the record itself, which the transfer goes on changing.
    this.#desk.transfers.push(transfer.record);
  }
}
