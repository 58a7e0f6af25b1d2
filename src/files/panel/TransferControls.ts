// What the panel's footer does: send, download, pause and cancel.
import { Store } from '#/common/Store';
import { translate } from '#/i18n/i18n';
import { messageOf, shownReason } from '../engine/errors';
import { type FileInfo, isListingSentinel } from '../engine/listing';
import {
  isEffectivelyPaused,
  isPausePending,
  type PauseButtonKind,
  pauseButtonKind,
} from '../engine/pause';
import type { FileTransferProgress } from '../engine/progress';
import { isMediaFile } from '../phone/fileNames';
import { pickFileForUpload } from '../phone/pickFileForUpload';
import { ensureMediaPermission, ensureSafDir } from '../phone/receiveTargets';
import { discard } from '../phone/storage';
import type { PanelLink } from './PanelLink';
import { TransferList } from './TransferList';
import { peutEtreRetire } from './transferHistory';
import { TransferDestinations } from './uploadRefresh';

/**
 * Starts, pauses and cancels transfers through the link's channel, and keeps what the footer shows
 * in stores. Sending and downloading pass the same gate first: `preparation` is taken as a lock
 * before the first await, and once the system has answered, the channel is asked for anew.
 * Progress returns through `hear`, which feeds the list before anything else, because the pause
 * button and the clearing of copies are worked out from the list's lines.
 */
type Hooks = { onStart(): void; onUploadedInto(dir: string): void };

export class TransferControls {
  readonly list = new TransferList();
  readonly pauseButton = new Store<PauseButtonKind | null>(null);
  /** "asking" while a picker or a question of the system is up, "copying" while a picked file is. */
  readonly preparation = new Store<'asking' | 'copying' | null>(null);
  readonly #link: PanelLink;
  readonly #hooks: Hooks;
  readonly #destinations = new TransferDestinations();
  /** The phone's copies of picked files; one may be needed again for as long as its upload can resume. */
  readonly #copies: string[] = [];
  #isDisposed = false;

  constructor(link: PanelLink, hooks: Hooks) {
    this.#link = link;
    this.#hooks = hooks;
  }

  hear(line: FileTransferProgress): void {
    // The list may hold back a line that only counts on, but it shows a changed status at once, so
    // the steps below see the new status.
    this.list.hear(line);
    this.#readPause();
    if (line.pauseUnsupported) this.#link.error.set(translate('files.pauseUnsupported'));
    const destination = this.#destinations.onProgress(line);
    if (destination) this.#hooks.onUploadedInto(destination.dir);
    if (line.direction === 'upload' && peutEtreRetire(line)) this.#dropCopiesNoLongerNeeded();
  }

  async download({ path, name }: FileInfo): Promise<void> {
    if (!this.#mayPrepare()) return;
    // Whatever the answer, the file finds a place.
    await (isMediaFile(name) ? ensureMediaPermission() : ensureSafDir());
    this.preparation.set(null);
    try {
      this.#channelToStartOn()?.download(path, name);
    } catch (failure) {
      this.#link.error.set(messageOf(failure));
    }
  }

  async upload(dir: string): Promise<void> {
    if (!this.#mayPrepare()) return;
    try {
      // The `finally` unlocks the footer whether a file was picked, the picker was dismissed or it
      // failed; the upload itself runs with the lock already released.
      const picked = await pickFileForUpload(() => this.preparation.set('copying')).finally(() =>
        this.preparation.set(null),
      );
      if (!picked) return;
      const channel = this.#channelToStartOn();
      // This copy is not in `#copies` yet, so no later clearing would find it. The `await` keeps a
      // failing discard inside this `try`.
      if (!channel) return await discard(picked.uri);
      // Noted before the upload starts, so the copy can still be cleared if starting throws.
      this.#copies.push(picked.uri);
      this.#destinations.arm('upload', dir);
      const destDir = isListingSentinel(dir) ? undefined : dir;
      await channel.upload(picked.uri, picked.name, picked.size, destDir);
    } catch (failure) {
      this.#link.error.set(shownReason(messageOf(failure)));
    } finally {
      this.#destinations.disarm();
    }
  }

  togglePause(): void {
    const { channel } = this.#link;
    // Goes by the button as it was last shown, so that a press does what its user saw.
    if (this.pauseButton.get() === 'resume') channel?.resumeTransfer();
    else channel?.pauseTransfer();
    // A pause before a download has begun is told by no line.
    this.#readPause();
  }

  cancel(): void {
    const { channel } = this.#link;
    // With no channel, or an idle one, what is left to call off is a pending resume.
    if (channel?.busy) channel.cancel();
    else this.#link.cancelResume();
  }

  dispose(): void {
    // Set first: an upload whose picker is still open then gets no channel and discards its own
    // copy.
    this.#isDisposed = true;
    this.list.dispose();
    this.#dropCopies();
  }

  #mayPrepare(): boolean {
    if (this.preparation.get() || !this.#link.channelForAction()) return false;
    this.#link.error.set(null);
    this.preparation.set('asking');
    return true;
  }

  /** While the system's picker was up, the connection may have been lost, replaced or restricted. */
  #channelToStartOn() {
    const channel = this.#isDisposed ? null : this.#link.channelForAction();
    if (channel) this.#hooks.onStart();
    return channel;
  }

  #readPause(): void {
    const { channel } = this.#link;
    const isActive = this.list.lines.get().some(({ status }) => status === 'active');
    const kind =
      channel &&
      pauseButtonKind(
        isActive,
        isEffectivelyPaused(channel.pauseState),
        channel.canResumeTransfer,
        isPausePending(channel.pauseState),
      );
    if (kind !== this.pauseButton.get()) this.pauseButton.set(kind);
  }

  #dropCopiesNoLongerNeeded(): void {
    const uploads = this.list.lines.get().filter(({ direction }) => direction === 'upload');
    // `every` is also true of an empty list, for instance after the history was cleared, so a busy
    // channel has to hold the copies back as well.
    if (uploads.every(peutEtreRetire) && !this.#link.channel?.busy) this.#dropCopies();
  }

  #dropCopies(): void {
    // `splice(0)` empties the array before the first discard, so a second call does not discard
    // the same copy again.
    for (const uri of this.#copies.splice(0)) void discard(uri);
  }
}
