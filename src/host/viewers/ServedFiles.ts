// One viewer's "file" channel on the phone that it visits, with the engine and the file commands that
// live as long as the channel does.
import type { Binary } from '#/common/binary';
import { CHANNEL_LOST, STALL_ERROR_RESTRICTED } from '#/files/engine/errors';
import { FileTransferChannel } from '#/files/engine/FileTransferChannel';
import { HIGH_WATER_MARK, makeDrainSubscriber } from '#/files/engine/flow';
import { type FileMessage, readFileMessage } from '#/files/engine/messages';
import { createMobileFileInvoke, type MobileFileInvoke } from '#/files/phone/MobileFileInvoke';
import { SHARE_STOPPED_MESSAGE } from '#/files/phone/sharedFolder';
import type { DataChannel } from '#/platform/webrtc/peerTypes';
import type { ChannelClient } from '#/webrtc/channels/serveChannel';

interface Served {
  /** Its uploads are kept under this name. */
  name: string;
  isBlocked(): boolean;
  /** Whether it is shown the phone. While it isn't, it gets no file, and what it sends still arrives. */
  isSeeing(): boolean;
  /** A part of an upload was kept for a resume; this may come after the channel's end. */
  onPartielRecu(): void;
}

export class ServedFiles implements ChannelClient {
  readonly #engine: FileTransferChannel;
  readonly #files: MobileFileInvoke;
  readonly #visitor: Served;
  readonly #send: (data: string | ArrayBuffer) => void;

  constructor(channel: DataChannel, visitor: Served) {
    this.#visitor = visitor;
    this.#files = createMobileFileInvoke({ peerId: visitor.name });
    this.#send = (data) => {
      try {
        if (typeof data === 'string') channel.send(data);
        else channel.send(data);
      } catch (error) {
        console.warn('[MVMobileHost] file channel send error:', error);
      }
    };
    this.#engine = new FileTransferChannel({
      hostSide: true,
      send: this.#send,
      invoke: this.#files.invoke,
      bufferedAmount: () => channel.bufferedAmount,
      longestMessage: () => channel.longestMessage,
      onBufferedAmountLow: makeDrainSubscriber(channel, HIGH_WATER_MARK),
      onIncomingPartial: visitor.onPartielRecu,
      onProgress: ({ status }) => {
        if (status !== 'active') this.#files.dispose();
      },
      log: (text) => console.log(text),
    });
  }

  onString(text: string): void {
    if (this.#visitor.isBlocked()) return;
    const isSeeing = this.#visitor.isSeeing();
    const refusal = isSeeing ? undefined : refusalOf(text);
    if (refusal) this.#send(JSON.stringify(refusal));
    else this.#engine.onString(text);
    // A viewer can end its own pause, but not this one.
    if (!isSeeing) this.followCapture();
  }

  onBinary(chunk: Binary): void {
    if (!this.#visitor.isBlocked()) this.#engine.onBinary(chunk);
  }

  /** A transfer whose viewer is no longer heard would keep the engine busy for good. */
  followPosture(): void {
    if (this.#visitor.isBlocked()) this.#engine.cancel(STALL_ERROR_RESTRICTED);
  }

  /** A file on its way out rests until the viewer sees the phone again. */
  followCapture(): void {
    if (this.#visitor.isSeeing()) this.#engine.resumeTransfer();
    else if (this.#engine.isSending) this.#engine.pauseTransfer();
  }

  followApp(isInBackground: boolean): void {
    if (isInBackground) this.#engine.onAppBackground();
    else this.#engine.onAppForeground();
  }

  dispose(): void {
    this.#engine.dispose(CHANNEL_LOST);
    this.#files.dispose();
  }
}

/** For what would show the phone's files to a viewer who isn't shown the phone. */
function refusalOf(text: string): FileMessage | undefined {
  const { t, id = '' } = readFileMessage(text) ?? {};
  if (t === 'ls') return { t: 'lserr', id, error: SHARE_STOPPED_MESSAGE };
  return t === 'get' ? { t: 'err', id, error: SHARE_STOPPED_MESSAGE } : undefined;
}
