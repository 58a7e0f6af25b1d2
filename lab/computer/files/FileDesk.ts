// What the computer remembers of files beyond one connection: its disk, the transfers so far, and the
// halves of uploads that a viewer may still finish.
import type { FileFacts, TransferRecord } from '../control.ts';
import { FileTree } from '../inside/FileTree.ts';
import type { Spool } from '../inside/Spool.ts';
import { sha256Of } from './bytesOf.ts';

export type Half = { viewerId: string; id: string; name: string; size: number; spool: Spool };

export class FileDesk {
  readonly disk = new FileTree();
  readonly transfers: TransferRecord[] = [];
  #halves: Half[] = [];

  get halves(): { name: string; bytes: number }[] {
    return this.#halves.map(({ name, spool }) => ({ name, bytes: spool.length }));
  }

  keep(half: Half): void {
    if (half.spool.length > 0 && half.spool.length < half.size) this.#halves.push(half);
    else half.spool.discard();
  }

  find(wanted: Omit<Half, 'spool'>): Half | undefined {
    const facts = ['viewerId', 'id', 'name', 'size'] as const;
    return this.#halves.find((half) => facts.every((fact) => half[fact] === wanted[fact]));
  }

  /** The caller answers for its bytes from now on. */
  take(half: Half): Spool {
    this.#halves = this.#halves.filter((kept) => kept !== half);
    return half.spool;
  }

  /** The named viewer, or everybody, has left for good. */
  discardHalves(viewerId?: string): void {
    for (const half of this.#halves) {
      if ((viewerId ?? half.viewerId) === half.viewerId) this.take(half).discard();
    }
  }

  async examine(path: string): Promise<FileFacts | null> {
    const file = this.disk.find(path);
    return file?.kind === 'file' ? { size: file.size, sha256: await sha256Of(file) } : null;
  }
}
