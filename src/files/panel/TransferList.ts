// The transfers of a session as the panel shows them. It hears every progress line, also while the
// panel is hidden, and passes on a mere change of the byte count only a few times a second.
import { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';
import type { FileTransferProgress } from '../engine/progress';
import { bytesPerSecond, pushRateSample, type RateSample } from './transferFigures';
import { retirerDeLHistorique, upsert, viderHistorique } from './transferHistory';

const COUNT_EVERY_MS = 200;

/** `speed` is in bytes a second, and only there while they flow. */
export type TransferLine = FileTransferProgress & { speed?: number | null };

function onlyCountsOn(before: FileTransferProgress, line: FileTransferProgress): boolean {
  const facts = ['id', 'status', 'totalBytes', 'paused', 'pausePending'] as const;
  return facts.every((fact) => before[fact] === line[fact]);
}

export class TransferList {
  readonly lines = new Store<readonly TransferLine[]>([]);
  readonly #rest = new Timer();
  #last: FileTransferProgress | null = null;
  #isLastShown = true;
  #samples: RateSample[] = [];

  hear(line: FileTransferProgress): void {
    const canWait = this.#rest.isRunning && this.#last && onlyCountsOn(this.#last, line);
    if (!canWait) this.#showLast();
    if (line.id !== this.#last?.id) this.#samples = [];
    this.#last = line;
    this.#isLastShown = false;
    if (!canWait) this.#showLast();
  }

  remove(id: string): void {
    this.lines.set(retirerDeLHistorique(this.lines.get(), id));
  }

  clear(): void {
    this.lines.set(viderHistorique(this.lines.get()));
  }

  dispose(): void {
    this.#rest.stop();
  }

  #showLast(): void {
    const line = this.#last;
    this.#rest.stop();
    if (!line || this.#isLastShown) return;
    this.#isLastShown = true;
    const flows = line.status === 'active' && !line.paused;
    const sample = { at: Date.now(), bytes: line.bytesTransferred };
    this.#samples = flows ? pushRateSample(this.#samples, sample) : [];
    const shown: TransferLine = { ...line, speed: bytesPerSecond(this.#samples) };
    if (flows) {
      this.#rest.start(COUNT_EVERY_MS, () => {
        // No line tells that the bytes have stopped: the speed is measured on until it is gone.
        if (shown.speed) this.#isLastShown = false;
        this.#showLast();
      });
    }
    this.lines.set(upsert(this.lines.get(), shown));
  }
}
