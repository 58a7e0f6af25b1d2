// Within one computer nothing slows an upload down, until Chromium throws away the burst that it can't
// send. Now and then it repairs that loss at three packets a second, and the transfer stalls for good.
import type { Page } from '@playwright/test';

/** The page's "file" channels are full while more than one chunk has not reached the lab's computer. */
export async function narrowTheLine(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const CHUNK = 64 * 1024;
    const FULL = 1024 * 1024;
    const create = RTCPeerConnection.prototype.createDataChannel;
    RTCPeerConnection.prototype.createDataChannel = function (label, options) {
      if (label !== 'file') return create.call(this, label, options);
      const receipts = create.call(this, 'receipts');
      const channel = create.call(this, label, options);
      let sent = 0;
      let arrived = 0;
      receipts.addEventListener('message', ({ data }) => {
        arrived = Number(data);
        channel.dispatchEvent(new Event('bufferedamountlow'));
      });
      const send = (data: string | ArrayBuffer) => {
        Reflect.apply(RTCDataChannel.prototype.send, channel, [data]);
        if (typeof data !== 'string') sent += data.byteLength;
      };
      return Object.defineProperties(channel, {
        send: { value: send },
        bufferedAmount: { get: () => (sent - arrived > CHUNK ? FULL : sent - arrived) },
      });
    };
  });
}
