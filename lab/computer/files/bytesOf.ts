// What is in a file of the invented disk. Nothing large is ever held: most files are made up as they
// are read, and those that a viewer sent lie on the real disk.
import { createCipheriv, createHash } from 'node:crypto';
import { setImmediate as letOthersRun } from 'node:timers/promises';
import type { File } from '../inside/FileTree.ts';

const CIPHER_BLOCK = 16;
const DIGEST_STEP = 1024 * 1024;

/** Noise that depends on the file's name and never repeats, so that a misplaced piece shows. */
function madeUp(name: string, offset: number, length: number): Uint8Array {
  const key = createHash('sha256').update(name).digest();
  const counter = Buffer.alloc(CIPHER_BLOCK);
  counter.writeBigUInt64BE(BigInt(Math.floor(offset / CIPHER_BLOCK)), 8);
  const skipped = offset % CIPHER_BLOCK;
  const noise = createCipheriv('aes-256-ctr', key, counter).update(Buffer.alloc(skipped + length));
  return noise.subarray(skipped);
}

export function bytesOf(file: File, offset: number, most: number): Uint8Array {
  const length = Math.min(most, file.size - offset);
  if (file.spool) return file.spool.read(offset, length);
  if (file.content) return Buffer.from(file.content).subarray(offset, offset + length);
  return madeUp(file.name, offset, length);
}

export async function sha256Of(file: File): Promise<string> {
  const hash = createHash('sha256');
  for (let offset = 0; offset < file.size; offset += DIGEST_STEP) {
    hash.update(bytesOf(file, offset, DIGEST_STEP));
    await letOthersRun();
  }
  return hash.digest('hex');
}
