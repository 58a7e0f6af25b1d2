// A viewer's files across all its connections: which engine is the current one, who hears its lines,
// and when a transfer that was cut goes on.
import { BEGIN_TIMEOUT, RECV_STALL_ERROR, RESUME_MISMATCH_ERROR } from '#/files/engine/errors';
import type { FileTransferChannel } from '#/files/engine/FileTransferChannel';
import type { FileTransferProgress } from '#/files/engine/progress';
import { createMobileFileInvoke } from '#/files/phone/MobileFileInvoke';
import { discardPartial } from '#/files/phone/partialFiles';
import type { DataChannel } from '#/platform/webrtc/peerTypes';
import type { ConnectionStatus } from '../CallbackSlots';
import { FileLink, SESSION_INTERRUPTED } from './FileLink';
import { DownloadResume, UploadResume } from './Resumes';

/** One listener's failure keeps neither the others nor the transfer from going on. */
class Listeners<Values extends unknown[]> {
  readonly #listeners = new Set<(...values: Values) => void>();
  readonly #topic: string;

  constructor(topic: string) {
    this.#topic = topic;
  }

  add(listener: (...values: Values) => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  readonly tell = (...values: Values): void => {
    for (const listener of [...this.#listeners]) {
      try {
        listener(...values);
      } catch (error) {
        console.warn(`[WebRTC] file ${this.#topic} callback error:`, error);
      }
    }
  };
}

/** After these the host has fallen silent, and what is kept of a download stays. */
const SILENCES: readonly unknown[] = [RECV_STALL_ERROR, BEGIN_TIMEOUT];

export class ViewerFiles {
  readonly progress = new Listeners<[line: FileTransferProgress]>('progress');
  readonly ready = new Listeners<[]>('ready');
  localFilesRestricted = false;
  readonly #download = new DownloadResume(
    this.progress.tell,
    (path) => void discardPartial(path).catch(() => {}),
  );
  readonly #upload = new UploadResume(this.progress.tell);
  #link: FileLink | null = null;
  #isInBackground = false;
  #isLineUp = true;
  /** Nothing goes on any more: the viewer has left, or the session has ended. */
  #isOver = false;

  /** Null while nothing can be asked of the host, nor will be. */
  get engine(): FileTransferChannel | null {
    return this.#isOver ? null : this.#openEngine;
  }

  /** A channel can outlive its session, which may even come back on it. */
  get #openEngine(): FileTransferChannel | null {
    return this.#link?.isClosed === false ? this.#link.engine : null;
  }

  /** Gives the client of a new connection's "file" channel. */
  serve(channel: DataChannel, hostId: string): FileLink {
    const link: FileLink = new FileLink(channel, hostId, createMobileFileInvoke(), {
      onOpen: () => {
        this.ready.tell();
        this.#tryResumes();
      },
      onProgress: (line) => this.#hear(line, link),
      onPartial: (partial) => {
        // The last bytes reach the disk after the cut: by then the session may be over, or the next
        // channel open.
        if (this.#isOver) return void discardPartial(partial.path).catch(() => {});
        this.#download.rememberPartial(partial, link);
        this.#tryResumes();
      },
      onSendInterrupted: (intent) => this.#upload.rememberSend(intent, link),
      isLocallyRestricted: () => this.localFilesRestricted,
    });
    this.#link = link;
    this.#isOver = false;
    if (this.#isInBackground) link.engine.onAppBackground();
    link.engine.onLineChange(this.#isLineUp);
    return link;
  }

  setInBackground(isInBackground: boolean): void {
    this.#isInBackground = isInBackground;
    if (isInBackground) this.#openEngine?.onAppBackground();
    else this.#openEngine?.onAppForeground();
  }

  /** A transfer lives as long as its session: it waits while that is down, and ends with it. */
  follow(status: ConnectionStatus['status']): void {
    const isOver = status === 'failed' || status === 'disconnected';
    this.#isLineUp = isOver || status === 'connected';
    this.#isOver = isOver;
    this.#openEngine?.onLineChange(this.#isLineUp);
    if (!isOver) return;
    this.#openEngine?.interrupt(SESSION_INTERRUPTED);
    this.#upload.giveUp();
    this.#download.reset();
  }

  /** Gives whether a transfer was waiting. */
  cancelResume(): boolean {
    return this.#upload.cancel() || this.#download.cancel();
  }

  /** Nothing will go on. Called before the channel closes, so that the host too drops its part. */
  leave(): void {
    this.#isOver = true;
    this.#openEngine?.cancel();
    this.#upload.reset();
    this.#download.reset();
  }

  #hear(line: FileTransferProgress, link: FileLink): void {
    const wasCut = line.status === 'failed' && (link.isClosed || SILENCES.includes(line.error));
    if (line.direction === 'upload') {
      const isRemembered = line.status === 'failed' && link.isClosed;
      if (!isRemembered) this.#upload.note(line);
      this.progress.tell(isRemembered ? this.#upload.markCut(line) : line);
    } else {
      this.progress.tell(line);
      if (line.status !== 'active' && !wasCut) {
        this.#download.settle(line, line.error !== RESUME_MISMATCH_ERROR);
      }
    }
    if (line.status !== 'active') queueMicrotask(() => this.#tryResumes());
  }

  #tryResumes(): void {
    for (const resume of [this.#download, this.#upload]) {
      if (this.#link?.isFree) resume.tryOn(this.#link);
    }
  }
}
