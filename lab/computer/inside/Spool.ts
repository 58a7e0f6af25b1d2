// The bytes that a viewer sent: a real file without a name, which the system takes back however the
// computer ends.
import { randomUUID } from 'node:crypto';
import { closeSync, openSync, readSync, unlinkSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

export class Spool {
  #length = 0;
  readonly #descriptor: number;

  constructor() {
    const name = path.join(tmpdir(), `tresolva-lab-${randomUUID()}`);
    this.#descriptor = openSync(name, 'wx+', 0o600);
    unlinkSync(name);
  }

  get length(): number {
    return this.#length;
  }

  append(bytes: Uint8Array): void {
    for (let done = 0; done < bytes.length; ) {
      const written = writeSync(this.#descriptor, bytes, done, bytes.length - done, this.#length);
      done += written;
      this.#length += written;
    }
  }

  read(offset: number, length: number): Uint8Array {
    const bytes = new Uint8Array(length);
    return bytes.subarray(0, readSync(this.#descriptor, bytes, 0, length, offset));
  }

  discard(): void {
    closeSync(this.#descriptor);
  }
}
