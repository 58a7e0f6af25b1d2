// What the parts of the file panel share: the way to the host, and the one line that tells what went
// wrong.
import { Store } from '#/common/Store';
import { translate } from '#/i18n/i18n';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { FileTransferChannel } from '../engine/FileTransferChannel';

export type FileClient = Pick<
  BorrowedClient,
  'getFileTransfer' | 'cancelResume' | 'onFileTransferProgress' | 'onFileTransferReady'
>;

export class PanelLink {
  readonly error = new Store<string | null>(null);
  #client: FileClient | null = null;
  #filesBlocked = false;

  follow(client: FileClient | null, filesBlocked: boolean): void {
    this.#client = client;
    this.#filesBlocked = filesBlocked;
  }

  /** Each connection has a channel of its own: never keep one across a wait. */
  get channel(): FileTransferChannel | null {
    return this.#client?.getFileTransfer() ?? null;
  }

  /** The channel for something that the user asked for; without one, the error line says why. */
  channelForAction(): FileTransferChannel | null {
    const channel = this.#filesBlocked ? null : this.channel;
    const reason = this.#filesBlocked ? 'permLevel.filesBlockedByRestriction' : 'files.notReady';
    if (!channel) this.error.set(translate(reason));
    return channel;
  }

  cancelResume(): boolean {
    return this.#client?.cancelResume() ?? false;
  }
}
