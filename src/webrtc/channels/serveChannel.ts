// Ties a client to one data channel for as long as that channel lives. After a reconnection the old
// channel may close late; it then ends its own client and no other.
import { type Binary, binaryOf } from '#/common/binary';
import type { DataChannel } from '#/platform/webrtc/peerTypes';

/** Sends a text and says whether it left. */
export type SendText = (text: string) => boolean;

export interface ChannelClient {
  onString(text: string): void;
  onBinary?(bytes: Binary): void;
  dispose(): void;
}

export function serveChannel<Client extends ChannelClient>(
  channel: DataChannel,
  client: Client,
): Client {
  channel.binaryType = 'arraybuffer';
  channel.addEventListener('open', () => console.log(`[WebRTC] ${channel.label} channel open`));
  // No warning: a browser calls it an error when the other end merely hangs up.
  channel.addEventListener('error', () => console.log(`[WebRTC] ${channel.label} channel error`));
  channel.addEventListener('message', ({ data }) => {
    const bytes = binaryOf(data);
    if (typeof data === 'string') client.onString(data);
    else if (bytes) client.onBinary?.(bytes);
  });
  channel.addEventListener('close', () => {
    console.log(`[WebRTC] ${channel.label} channel closed`);
    client.dispose();
  });
  return client;
}

export function senderOf(channel: DataChannel): SendText {
  return (text) => {
    if (channel.readyState !== 'open') return false;
    try {
      channel.send(text);
      return true;
    } catch (error) {
      console.warn(`[WebRTC] ${channel.label} channel send error:`, error);
      return false;
    }
  };
}
