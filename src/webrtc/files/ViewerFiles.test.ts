// What a viewer's client does about files from one connection to the next; the test plays the host.
import * as errors from '#/files/engine/errors';
import type { FileTransferProgress } from '#/files/engine/progress';
import { holdClock } from '../../../tests/unit/holdClock';
import { CACHE, DOCUMENTS, phoneDisk } from '../../../tests/unit/phoneDisk';
import { HOST, startClient } from '../../../tests/unit/startClient';

const pass = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);
const PICKED = `${DOCUMENTS}picked.txt`;

async function start() {
  phoneDisk.reset();
  phoneDisk.put(PICKED, '0123456789');
  const session = await startClient();
  const { client } = session;
  const lines: FileTransferProgress[] = [];
  client.onFileTransferProgress(() => {
    throw new Error('a listener with a fault');
  });
  client.onFileTransferProgress((line) => void lines.push(line));
  await session.reach();
  const channel = () => session.peer().channel('file');
  const hear = (message: object) =>
    channel().emit('message', JSON.stringify({ id: lines.at(-1)?.id, ...message }));
  const ask = () => client.getFileTransfer()?.download('C:\\a.txt', 'a.txt');
  const take = (text: string) =>
    channel().emit('message', new Uint8Array(Buffer.from(text)).buffer);
  return {
    ...session,
    client,
    channel,
    hear,
    take,
    lastLine: () => lines.at(-1),
    ask,
    /** Four bytes of ten have come. */
    beginDownload() {
      ask();
      hear({ t: 'begin', name: 'a.txt', size: 10 });
      take('0123');
    },
    upload: (size = 10) => client.getFileTransfer()?.upload(PICKED, 'a.txt', size, 'C:'),
    async reconnect(host = HOST) {
      await client.requestConnection(host);
      await session.answer();
      channel().emit('open');
      await pass();
    },
  };
}

holdClock();

test('what is said before the channel opens leaves first, and an early upload waits', async () => {
  const { client, channel, upload } = await start();
  phoneDisk.put(PICKED, new Uint8Array(4_000_000));
  channel().readyState = 'connecting';
  void upload(4_000_000);
  await pass(1000);
  const sentWhenReady: number[] = [];
  client.onFileTransferReady(() => void sentWhenReady.push(channel().sent.length));
  channel().readyState = 'open';
  channel().emit('open');
  expect(channel().sent[0]).toMatchObject({ t: 'begin' });
  expect(sentWhenReady).toEqual([10]);
});

describe('a download that was cut', () => {
  test('goes on from its kept bytes, and the upload that waited follows it', async () => {
    const { beginDownload, upload, reconnect, channel, hear, take, lastLine } = await start();
    await upload();
    const uploadId = lastLine()?.id;
    channel().close();
    // The channel of the next connection is there before it is open.
    const opening = reconnect();
    beginDownload();
    await opening;
    await reconnect();
    expect(channel().sent).toMatchObject([{ t: 'get', offset: 4 }]);
    hear({ t: 'begin', name: 'a.txt', size: 10, offset: 4 });
    take('456789');
    hear({ t: 'end' });
    await pass();
    expect(phoneDisk.text(lastLine()?.savedPath ?? '')).toBe('0123456789');
    expect(channel().sent.at(-1)).toMatchObject({ t: 'rask', id: uploadId });
  });

  test.each([
    ['the host had answered', ({ ask }) => ask()],
    [
      'a byte had come',
      ({ ask, hear }) => {
        ask();
        hear({ t: 'begin', name: 'a.txt', size: 10 });
      },
    ],
    [
      'it could be asked for',
      ({ ask, channel }) => {
        channel().readyState = 'closing';
        ask();
      },
    ],
  ] satisfies [string, (viewer: Viewer) => void][])(
    'is asked for on the next channel when it was cut before %s',
    async (_what, begin) => {
      const viewer = await start();
      const { channel, reconnect, hear, take, lastLine } = viewer;
      begin(viewer);
      channel().close();
      await pass();
      expect(lastLine()).toMatchObject({ status: 'failed', resumePending: true });
      await reconnect();
      expect(channel().sent).toEqual([{ t: 'get', id: lastLine()?.id, path: 'C:\\a.txt' }]);
      hear({ t: 'begin', name: 'a.txt', size: 10 });
      take('0123456789');
      hear({ t: 'end' });
      await pass();
      expect(phoneDisk.text(lastLine()?.savedPath ?? '')).toBe('0123456789');
      expect(phoneDisk.filesIn(CACHE)).toEqual([]);
    },
  );

  test('keeps its place when the next is cut before a byte of that has come', async () => {
    const { ask, beginDownload, reconnect, channel, lastLine } = await start();
    beginDownload();
    const id = lastLine()?.id;
    const opening = reconnect();
    ask();
    await opening;
    channel().close();
    await pass();
    expect(lastLine()).toMatchObject({ status: 'failed', error: errors.CHANNEL_LOST });
    await reconnect();
    expect(channel().sent).toMatchObject([{ t: 'get', id, offset: 4 }]);
  });

  type Viewer = Awaited<ReturnType<typeof start>>;
  const GIVEN_UP = { status: 'failed', error: errors.RESUME_GAVE_UP };

  test.each<[string, (viewer: Viewer) => unknown, object]>([
    ['another host answers', ({ reconnect }) => reconnect('777888999'), GIVEN_UP],
    [
      'three attempts bring no byte',
      async ({ reconnect, channel, lastLine }) => {
        for (let attempt = 1; attempt <= 3; attempt += 1) {
          await reconnect();
          expect(channel().sent).toMatchObject([{ t: 'get', offset: 4 }]);
          channel().close();
          expect(lastLine()?.resumePending).toBe(true);
        }
        await reconnect();
      },
      GIVEN_UP,
    ],
    [
      'the file has changed',
      async ({ reconnect, hear }) => {
        await reconnect();
        hear({ t: 'begin', name: 'a.txt', size: 11, offset: 4 });
      },
      GIVEN_UP,
    ],
    [
      'the file is gone',
      async ({ reconnect, hear }) => {
        await reconnect();
        hear({ t: 'err', error: 'not found' });
      },
      { status: 'failed', error: 'not found' },
    ],
    [
      'the system has emptied the cache',
      async ({ reconnect, hear }) => {
        phoneDisk.reset();
        await reconnect();
        hear({ t: 'begin', name: 'a.txt', size: 10, offset: 4 });
      },
      GIVEN_UP,
    ],
    ['the user cancels', ({ client }) => client.cancelResume(), { status: 'cancelled' }],
    ['the user leaves', ({ client }) => client.disconnect(), GIVEN_UP],
  ])('is dropped with its bytes when %s', async (_what, happen, end) => {
    const viewer = await start();
    viewer.beginDownload();
    viewer.channel().close();
    await pass();
    expect(viewer.lastLine()).toMatchObject({ resumePending: true, bytesTransferred: 4 });
    expect(phoneDisk.filesIn(CACHE)).toHaveLength(1);
    await happen(viewer);
    await pass();
    expect(viewer.lastLine()).toMatchObject(end);
    expect(phoneDisk.filesIn(CACHE)).toEqual([]);
    expect(viewer.client.cancelResume()).toBe(false);
  });

  test('is tried for as long as each attempt brings a byte', async () => {
    const { beginDownload, reconnect, channel, hear, take } = await start();
    beginDownload();
    for (let offset = 4; offset < 9; offset += 1) {
      await reconnect();
      expect(channel().sent).toMatchObject([{ t: 'get', offset }]);
      hear({ t: 'begin', name: 'a.txt', size: 10, offset });
      take('x');
    }
  });
});

test.each([
  ['while the bytes come', false],
  ['just after a cut', true],
])('quitting %s leaves no part of the file', async (_when, isCut) => {
  const { client, channel, beginDownload } = await start();
  beginDownload();
  await pass();
  if (isCut) channel().close();
  client.disconnect();
  await pass();
  expect(phoneDisk.filesIn(CACHE)).toEqual([]);
});

test('a stalled download is asked for once more on the same channel, then on the next', async () => {
  const { beginDownload, channel, hear, lastLine, reconnect } = await start();
  beginDownload();
  await pass(64_000);
  expect(channel().sent).toHaveLength(1);
  await pass(1000);
  expect(channel().sent.slice(1)).toMatchObject([{ t: 'cancel' }, { t: 'get', offset: 4 }]);
  hear({ t: 'begin', name: 'a.txt', size: 10, offset: 4 });
  for (const silenceMs of [65_000, 30_000]) {
    await pass(silenceMs);
    expect(lastLine()).toMatchObject({ status: 'failed', resumePending: true });
    await reconnect();
    expect(channel().sent).toMatchObject([{ t: 'get', offset: 4 }]);
  }
});

describe('in a tunnel', () => {
  const enter = ({ socket, peer }: Awaited<ReturnType<typeof start>>) => {
    socket.goDown();
    peer().become('disconnected');
  };

  test.each([
    ['an upload', ({ upload }) => void upload()],
    ['a download', ({ beginDownload }) => beginDownload()],
    ['a download that was just asked for', ({ ask }) => ask()],
  ] satisfies [string, (viewer: Awaited<ReturnType<typeof start>>) => void][])(
    '%s waits for as long as the session is brought back, and no longer',
    async (_what, begin) => {
      const viewer = await start();
      const { channel, peer, lastLine, client } = viewer;
      channel().stalled = true;
      begin(viewer);
      const listing = client.getFileTransfer()?.listRemote('C:');
      listing?.catch(() => {});
      enter(viewer);
      await pass(150_000);
      expect(lastLine()?.status).toBe('active');
      peer().become('connected');
      await pass(15_000);
      expect(lastLine()?.status).toBe('active');

      enter(viewer);
      await pass(240_000);
      expect(viewer.reported().at(-1)).toBe('failed');
      expect(lastLine()).toMatchObject({ status: 'failed', error: 'Session WebRTC interrompue.' });
      await expect(listing).rejects.toThrow();
      expect(client.getFileTransfer()).toBeNull();
      expect(phoneDisk.filesIn(CACHE)).toEqual([]);
    },
  );
});

test('a download that lacks only its end is saved, also when the session never comes back', async () => {
  const { beginDownload, take, socket, peer, lastLine, reported } = await start();
  beginDownload();
  take('456789');
  socket.goDown();
  peer().become('disconnected');
  await pass(240_000);
  expect(reported().at(-1)).toBe('failed');
  expect(lastLine()?.status).toBe('completed');
  expect(phoneDisk.text(lastLine()?.savedPath ?? '')).toBe('0123456789');
});

test.each([
  [
    'the host',
    ({ peer }) => peer().channel('hid').emit('message', '{"type":"session_ended_by_host"}'),
  ],
  ['the service', ({ socket }) => socket.arrive('session:ended', {})],
] satisfies [string, (viewer: Awaited<ReturnType<typeof start>>) => void][])(
  'when %s ends the session, nothing waits to go on',
  async (_who, end) => {
    for (const isUpload of [true, false]) {
      const viewer = await start();
      if (isUpload) void viewer.upload();
      else viewer.beginDownload();
      viewer.channel().close();
      await pass();
      expect(viewer.lastLine()?.resumePending).toBe(true);
      end(viewer);
      await pass();
      const error = isUpload ? errors.SEND_RESUME_GAVE_UP : errors.RESUME_GAVE_UP;
      expect(viewer.lastLine()).toMatchObject({ status: 'failed', error });
      expect(phoneDisk.filesIn(CACHE)).toEqual([]);
    }
  },
);

test('what the user has paused stays paused on the next connections, however many', async () => {
  const { client, channel, beginDownload, reconnect, upload, lastLine, hear } = await start();
  beginDownload();
  client.getFileTransfer()?.pauseTransfer();
  for (let cut = 0; cut < 5; cut += 1) {
    await reconnect();
    client.suspend();
    client.resume();
    expect(lastLine()).toMatchObject({ status: 'active', paused: true, bytesTransferred: 4 });
    expect(channel().sent).not.toContainEqual(expect.objectContaining({ t: 'get' }));
  }
  client.getFileTransfer()?.resumeTransfer();
  expect(channel().sent.at(-1)).toMatchObject({ t: 'get', offset: 4 });
  expect(lastLine()?.paused).toBeUndefined();
  client.getFileTransfer()?.cancel();

  void upload();
  client.getFileTransfer()?.pauseTransfer();
  await reconnect();
  hear({ t: 'rhas', offset: 4 });
  await pass();
  expect(channel().sent.slice(-2)).toMatchObject([{ t: 'begin', offset: 4 }, { t: 'pause' }]);
  expect(lastLine()?.paused).toBe(true);
});

test('no deadline runs in the background, also on a channel that was made there', async () => {
  const { client, reconnect, lastLine } = await start();
  client.suspend();
  await reconnect();
  client.getFileTransfer()?.download('C:\\a.txt', 'a.txt');
  await pass(120_000);
  expect(lastLine()?.status).toBe('active');
  client.resume();
  await pass(30_000);
  expect(lastLine()?.error).toBe(errors.BEGIN_TIMEOUT);
});

describe('an upload that was cut', () => {
  test('waits, also when it finds the channel closed before the event says so', async () => {
    const { client, upload, channel, lastLine } = await start();
    const sending = upload();
    channel().readyState = 'closing';
    await sending;
    expect(lastLine()).toMatchObject({ status: 'failed', resumePending: true });
    expect(client.cancelResume()).toBe(true);
    expect(lastLine()).toMatchObject({ status: 'cancelled', direction: 'upload' });
  });

  test.each([
    ['is empty', 0, []],
    ['reaches another host', 10, ['777888999']],
    ['is cut three times before a byte leaves', 10, [HOST, HOST, HOST]],
  ])('is given up when it %s', async (_what, size, hosts) => {
    const { upload, reconnect, channel, lastLine } = await start();
    await upload(size);
    channel().close();
    for (const host of hosts) {
      expect(lastLine()?.resumePending).toBe(true);
      await reconnect(host);
      channel().close();
    }
    expect(lastLine()).toMatchObject({ status: 'failed', error: errors.SEND_RESUME_GAVE_UP });
    expect(lastLine()?.resumePending).toBeUndefined();
  });
});
