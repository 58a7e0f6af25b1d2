// Which folder each upload went to, and when the folder on display is read again because of one.
import { isListingSentinel } from '../engine/listing';
import type { FileTransferProgress, TransferDirection } from '../engine/progress';
import { samePanelPath } from './panelPaths';
import { peutEtreRetire } from './transferHistory';

type Destination = { direction: TransferDirection; dir: string };

/** A transfer's id is known only from its first line, which claims the destination armed for it. */
export class TransferDestinations {
  readonly #byId = new Map<string, Destination>();
  #armed: Destination | null = null;

  arm(direction: TransferDirection, dir: string): void {
    this.#armed = { direction, dir };
  }

  disarm(): void {
    this.#armed = null;
  }

  /** Gives the destination of a transfer that has just completed. */
  onProgress(line: FileTransferProgress): Destination | null {
    if (!this.#byId.has(line.id) && this.#armed?.direction === line.direction) {
      this.#byId.set(line.id, this.#armed);
      this.#armed = null;
    }
    const destination = this.#byId.get(line.id) ?? null;
    if (peutEtreRetire(line)) this.#byId.delete(line.id);
    return line.status === 'completed' ? destination : null;
  }
}

type RefresherHooks = {
  shownPath(): string;
  loading(): boolean;
  dialogOpen(): boolean;
  reload(path: string): void;
};

/** Holds a reload back while a listing or the new-folder dialog is in the way. */
export class PanelRefresher {
  readonly #hooks: RefresherHooks;
  #pending: string[] = [];

  constructor(hooks: RefresherHooks) {
    this.#hooks = hooks;
  }

  request(dir: string): void {
    this.#pending.push(dir);
    this.flush();
  }

  flush(): void {
    if (this.#hooks.loading() || this.#hooks.dialogOpen()) return;
    const shown = this.#hooks.shownPath();
    const hasChanged = this.#pending.some((dir) => samePanelPath(dir, shown));
    this.#pending = [];
    if (hasChanged && !isListingSentinel(shown)) this.#hooks.reload(shown);
  }
}
