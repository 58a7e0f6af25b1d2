// The engine of one "file" channel, the same at both ends. Its owner feeds it the channel's messages
// and closes it with the channel. It carries one transfer at a time, in either direction, and any
// number of listings; how a transfer fares is told by progress lines.
import type { Binary } from '#/common/binary';
import { DownloadRequest } from './DownloadRequest';
import { ALREADY_BUSY, CHANNEL_CLOSED } from './errors';
import { FolderRequests } from './FolderRequests';
import { type EngineDependencies, Lane } from './Lane';
import type { DirectoryListing, ListingQuery } from './listing';
import { nextRequestId, readFileMessage, type TransferMessage } from './messages';
import { canResume, type PauseState } from './pause';
import { canAskAgain, type PartialTransfer } from './progress';
import { Receive } from './Receive';
import { HostRole, type Role, ViewerRole } from './roles';
import { Send } from './Send';

export class FileTransferChannel {
  readonly #lane: Lane;
  readonly #folders: FolderRequests;
  readonly #viewer: ViewerRole;
  readonly #role: Role;
  #isDisposed = false;

  constructor(deps: EngineDependencies) {
    this.#lane = new Lane(deps);
    this.#folders = new FolderRequests((request) => this.#lane.sendCtrl(request));
    this.#viewer = new ViewerRole(this.#lane);
    this.#role = deps.hostSide ? new HostRole(this.#lane) : this.#viewer;
  }

  get busy(): boolean {
    return this.#lane.transfer !== null;
  }

  get isSending(): boolean {
    return this.#lane.transfer?.isSending === true;
  }

  // The host's folders.

  async listRemote(path: string, query: ListingQuery = {}): Promise<DirectoryListing> {
    this.#mustBeOpen();
    return this.#folders.list(path, query);
  }

  /** Gives the new folder's path. The host's refusal, and its silence, fail with a `MkdirError`. */
  async makeRemoteDir(parent: string, name: string): Promise<string> {
    this.#mustBeOpen();
    return this.#folders.makeFolder(parent, name);
  }

  // Transfers.

  /** Gives the transfer's identifier. Throws when it cannot even be asked for. */
  download(
    remotePath: string,
    filename: string,
    destDir?: string,
    resumeFrom?: PartialTransfer,
  ): string {
    this.#mustBeFree();
    const resume = resumeFrom && canAskAgain(resumeFrom) ? resumeFrom : undefined;
    const request = new DownloadRequest(this.#lane, { remotePath, filename, destDir, resume });
    this.#viewer.request = request;
    request.start();
    return request.id;
  }

  /** Settles when the sending ends, which is before the host has saved the file. */
  async upload(
    localPath: string,
    filename: string,
    size: number,
    destDir?: string,
    resumeId?: string,
  ): Promise<void> {
    this.#mustBeFree();
    const intent = { id: resumeId ?? nextRequestId(), localPath, filename, size, destDir };
    await Send.upload(this.#lane, intent, resumeId !== undefined);
  }

  /** With an `error`, the transfer ends as failed with that text, here and at the peer. */
  cancel(error?: string): void {
    const { transfer } = this.#lane;
    if (!transfer?.canBeStopped) return;
    const { id } = transfer;
    this.#lane.sendCtrlSafe(error === undefined ? { t: 'cancel', id } : { t: 'err', id, error });
    transfer.stop(error);
  }

  // The user's pause.

  get pauseState(): PauseState {
    return this.#lane.pause;
  }

  /** Only the side that paused may go on. */
  get canResumeTransfer(): boolean {
    return canResume(this.#lane.pause);
  }

  pauseTransfer(): void {
    this.#lane.applyPause({ t: 'request', origin: 'local', immediate: this.isSending });
  }

  resumeTransfer(): void {
    this.#lane.applyPause({ t: 'release', origin: 'local' });
  }

  // What the owner tells.

  onString(text: string): void {
    const message = this.#isDisposed ? undefined : readFileMessage(text);
    if (!message) return;
    switch (message.t) {
      case 'ls':
      case 'mkdir':
      case 'get':
      case 'rask':
      case 'begin':
        this.#role.answer(message);
        break;
      case 'lsok':
      case 'lserr':
      case 'mkdirok':
      case 'mkdirerr':
        this.#folders.hear(message);
        break;
      default:
        this.#hear(message);
    }
  }

  onBinary(chunk: Binary): void {
    const { transfer } = this.#lane;
    if (transfer instanceof Receive) transfer.takeChunk(chunk);
  }

  onAppBackground(): void {
    this.#lane.followApp(true);
    // A sender that naps on a timer would now nap until the app is back.
    this.#lane.transfer?.wake?.();
  }

  onAppForeground(): void {
    this.#lane.followApp(false);
  }

  /** While the line carries nothing, no time runs out on the peer. */
  onLineChange(isUp: boolean): void {
    this.#lane.followLine(isUp);
    this.#folders.followLine(isUp);
  }

  /** What runs or waits ends as it would with the channel, which may still be there. */
  interrupt(reason: string): void {
    const lane = this.#lane;
    const { transfer } = lane;
    this.#folders.failAll(reason);
    transfer?.interrupt(reason);
    // A download that was whole goes on being saved.
    if (!transfer || lane.holds(transfer)) return;
    lane.sendCtrlSafe({ t: 'err', id: transfer.id, error: reason });
  }

  /** Closes the engine for good. Whatever runs or waits fails with the reason. */
  dispose(reason: string): void {
    if (this.#isDisposed) return;
    this.#isDisposed = true;
    this.#folders.failAll(reason);
    this.#lane.transfer?.interrupt(reason);
  }

  #hear(message: TransferMessage): void {
    const lane = this.#lane;
    const { transfer } = lane;
    if (message.t === 'done') lane.confirmLate(message.id, message.savedPath);
    if (transfer?.id !== message.id || !transfer.canBeStopped) return;
    switch (message.t) {
      case 'pause':
        lane.applyPause({ t: 'request', origin: 'remote', immediate: true });
        break;
      case 'resume':
        // Two pauses that crossed were each ignored: the peer must learn that ours still holds.
        if (this.canResumeTransfer) lane.sendCtrlSafe({ t: 'pause', id: message.id });
        else lane.applyPause({ t: 'release', origin: 'remote' });
        break;
      case 'err':
        transfer.stop(message.error);
        break;
      case 'cancel':
        // Before a download's "begin" it can only be meant for an earlier attempt.
        if (transfer.hasBegun || transfer.isSending) transfer.stop();
        break;
      default:
        transfer.hear(message);
    }
  }

  #mustBeOpen(): void {
    if (this.#isDisposed) throw new Error(CHANNEL_CLOSED);
  }

  #mustBeFree(): void {
    this.#mustBeOpen();
    if (this.busy) throw new Error(ALREADY_BUSY);
  }
}
