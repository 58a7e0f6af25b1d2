// One "file" channel of a viewer, with the engine and the file commands that live as long as it does.
// What the engine says before the channel is open waits here.
import type { Binary } from '#/common/binary';
import { CHANNEL_CLOSED, CHANNEL_LOST } from '#/files/engine/errors';
import { FileTransferChannel } from '#/files/engine/FileTransferChannel';
import { HIGH_WATER_MARK, makeDrainSubscriber } from '#/files/engine/flow';
import type { EngineDependencies } from '#/files/engine/Lane';
import type { MobileFileInvoke } from '#/files/phone/MobileFileInvoke';
import type { DataChannel } from '#/platform/webrtc/peerTypes';
import type { ChannelClient } from '../channels/serveChannel';

export const SESSION_INTERRUPTED = 'Session WebRTC interrompue.';

type Owner = Pick<
  EngineDependencies,
  'onProgress' | 'onPartial' | 'onSendInterrupted' | 'isLocallyRestricted'
> & { onOpen(): void };

export class FileLink implements ChannelClient {
  readonly engine: FileTransferChannel;
  readonly hostId: string;
  readonly #channel: DataChannel;
  readonly #files: MobileFileInvoke;
  #queue: (string | ArrayBuffer)[] = [];
  #isClosed = false;

  constructor(channel: DataChannel, hostId: string, files: MobileFileInvoke, owner: Owner) {
    this.hostId = hostId;
    this.#channel = channel;
    this.#files = files;
    this.engine = new FileTransferChannel({
      ...owner,
      send: (data) => this.#send(data),
      invoke: files.invoke,
      bufferedAmount: () => channel.bufferedAmount + this.#queuedBytes,
      onBufferedAmountLow: makeDrainSubscriber(channel, HIGH_WATER_MARK),
      log: (text) => console.log(text),
    });
    channel.addEventListener('open', () => {
      if (this.#isClosed) return;
      this.#flush();
      owner.onOpen();
    });
  }

  /** Already true while the engine tells what the closing has cut. */
  get isClosed(): boolean {
    return this.#isClosed;
  }

  /** Whether a transfer could start right now. */
  get isFree(): boolean {
    return !this.#isClosed && this.#channel.readyState === 'open' && !this.engine.busy;
  }

  onString(text: string): void {
    this.engine.onString(text);
  }

  onBinary(chunk: Binary): void {
    this.engine.onBinary(chunk);
  }

  dispose(): void {
    if (this.#isClosed) return;
    this.#isClosed = true;
    this.#queue = [];
    this.engine.dispose(this.#hasChannelEnded ? CHANNEL_LOST : SESSION_INTERRUPTED);
    this.#files.dispose();
  }

  get #hasChannelEnded(): boolean {
    return ['closing', 'closed'].includes(this.#channel.readyState);
  }

  /** Counted as buffered, or an early upload would read its whole file into the queue. */
  get #queuedBytes(): number {
    return this.#queue.reduce(
      (sum, data) => sum + (typeof data === 'string' ? 0 : data.byteLength),
      0,
    );
  }

  #send(data: string | ArrayBuffer): void {
    // The "close" event comes later than the state: a transfer that finds out first was cut all the same.
    if (this.#hasChannelEnded) this.dispose();
    if (this.#isClosed) throw new Error(CHANNEL_CLOSED);
    if (this.#channel.readyState !== 'open' || this.#queue.length > 0) this.#queue.push(data);
    else if (typeof data === 'string') this.#channel.send(data);
    else this.#channel.send(data);
  }

  #flush(): void {
    try {
      for (const data of this.#queue.splice(0)) this.#send(data);
    } catch (error) {
      console.warn('[WebRTC] file channel pre-open flush failed:', error);
    }
  }
}
