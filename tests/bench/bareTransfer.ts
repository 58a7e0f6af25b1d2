// The least that it takes to move a file's worth of bytes over a data channel: no disk, no screen, no
// acknowledgements. It runs in a page of the lab.
import type { BareViewer } from './bareViewer.ts';

/** With a `path` it downloads that file, else it uploads. Whole frames count, undecoded. */
export async function transferBare(
  { peer, video, leave }: BareViewer,
  { size, path }: { size: number; path?: string },
): Promise<{ milliseconds: number; framesASecond: number }> {
  const channel = peer.createDataChannel('file');
  channel.binaryType = 'arraybuffer';
  channel.bufferedAmountLowThreshold = 512 * 1024;
  const next = (event: string) =>
    new Promise((resolve) => channel.addEventListener(event, resolve, { once: true }));
  const say = (message: object) => channel.send(JSON.stringify({ id: 'bare', ...message }));
  await next('open');

  const start = performance.now();
  let frames = 0;
  video.onmessage = () => {
    frames += 1;
  };
  const over = new Promise<void>((resolve, reject) => {
    channel.onmessage = ({ data }) => {
      const { t, error } = typeof data === 'string' ? JSON.parse(data) : { t: '', error: '' };
      if (t === 'end' || t === 'done') resolve();
      else if (t === 'err') reject(new Error(error));
    };
  });
  if (path) say({ t: 'get', path });
  else {
    const chunk = new ArrayBuffer(64 * 1024);
    say({ t: 'begin', name: 'bare.bin', size });
    for (let sent = 0; sent < size; sent += chunk.byteLength) {
      if (channel.bufferedAmount > channel.bufferedAmountLowThreshold) {
        await next('bufferedamountlow');
      }
      channel.send(chunk);
    }
    say({ t: 'end' });
  }
  await over;
  const milliseconds = performance.now() - start;
  leave();
  return { milliseconds, framesASecond: (1000 * frames) / milliseconds };
}
