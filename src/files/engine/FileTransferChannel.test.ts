// One engine against a peer that the test plays, and files that are a few lines of memory.
import { translate } from '#/i18n/i18n';
import { FakeChannel } from '../../../tests/unit/FakeChannel';
import { holdClock } from '../../../tests/unit/holdClock';
import * as errors from './errors';
import { FileTransferChannel } from './FileTransferChannel';
import { type FileCommandSet, invokerOf } from './fileCommands';
import { CHUNK_SIZE, HIGH_WATER_MARK, makeDrainSubscriber } from './flow';
import type { EngineDependencies } from './Lane';
import type { FileInfo } from './listing';
import type { FileTransferProgress } from './progress';

const MiB = 1024 * 1024;
const pass = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);
const KEPT = { id: 'old', filename: 'a', path: 'kept', bytes: 400, total: 1000, remotePath: 'C:a' };

const entry = (name: string, size = 0): FileInfo => ({
  name,
  path: `/${name}`,
  size,
  modified: 0,
  is_directory: false,
  is_hidden: false,
  is_system: false,
  is_readonly: false,
  extension: null,
});
const listingOf = (path: string, items: FileInfo[] = []) => ({
  path,
  parent_path: null,
  items,
  total_files: items.length,
  total_folders: 0,
});

/** The local file, whatever its path, has `fileSize` bytes. */
function start(deps: Partial<EngineDependencies> = {}, fileSize = 0) {
  const channel = new FakeChannel();
  const lines: FileTransferProgress[] = [];
  let written = 0;
  const disk = {
    get_home_directory: async () => '/home',
    list_drives: async () => listingOf('roots'),
    list_directory: jest.fn(async ({ path }) => listingOf(path)),
    get_file_info: jest.fn(async () => entry('a', fileSize)),
    ft_read_chunk: async ({ offset, len }) =>
      new Uint8Array(Math.max(0, Math.min(len, fileSize - offset))),
    ft_open_write: jest.fn(async () => 'a'),
    ft_write_chunk: jest.fn(async ({ data }) => {
      written += data.length;
    }),
    ft_close_write: jest.fn(async () => '/saved/a'),
    ft_suspend_write: async () => ({ path: 'kept', bytes: written }),
    ft_abort_write: jest.fn(async () => {}),
    ft_find_partial: async () => ({ path: 'kept', bytes: 400 }),
    ft_discard_partial: async () => {},
  } satisfies FileCommandSet;
  const engine = new FileTransferChannel({
    send: (data) => channel.send(data),
    invoke: invokerOf(disk),
    bufferedAmount: () => channel.bufferedAmount,
    onBufferedAmountLow: makeDrainSubscriber(channel, HIGH_WATER_MARK),
    onProgress: (line) => void lines.push(line),
    ...deps,
  });
  const chunks = () => channel.sent.filter((data) => data instanceof ArrayBuffer);
  const said = () => channel.sent.filter((data) => !(data instanceof ArrayBuffer));
  const lastId = () => Reflect.get(Object(said().at(-1)), 'id');
  /** Without an `id`, the message is about what the engine last spoke of. */
  const hear = (message: object) => engine.onString(JSON.stringify({ id: lastId(), ...message }));
  return {
    engine,
    channel,
    disk,
    said,
    hear,
    lastLine: () => lines.at(-1),
    bytesSent: () => chunks().reduce((sum, chunk) => sum + chunk.byteLength, 0),
    take: (bytes: number) => engine.onBinary(new Uint8Array(bytes)),
    beginDownload(size: number) {
      engine.download('C:a', 'a');
      hear({ t: 'begin', name: 'not-what-was-asked.exe', size });
    },
  };
}

holdClock();

describe('folders', () => {
  test('a request leaves out what has its default; answers find their request in any order', async () => {
    const { engine, said, hear } = start();
    const first = engine.listRemote('C:', { filter: ' ', sortKey: 'name', sortDir: 'asc' });
    const firstId = Reflect.get(Object(said()[0]), 'id');
    const second = engine.listRemote('D:', { filter: ' pdf ', sortKey: 'size', sortDir: 'desc' });
    expect(said()).toEqual([
      { t: 'ls', id: expect.stringMatching(/^ft_[0-9a-z]+_[0-9a-z]+$/), path: 'C:' },
      {
        t: 'ls',
        id: expect.any(String),
        path: 'D:',
        filter: 'pdf',
        sortKey: 'size',
        sortDir: 'desc',
      },
    ]);
    const items = [{ ...entry('ms'), modified: 1_700_000_000_999 }, { name: 'no path' }];
    hear({ t: 'lsok', listing: { path: 'D:', items } });
    hear({ t: 'lserr', id: firstId, error: '[other] as it is' });
    expect((await second).items).toEqual([{ ...entry('ms'), modified: 1_700_000_000 }]);
    await expect(first).rejects.toThrow('[other] as it is');
    expect(jest.getTimerCount()).toBe(0);
  });

  test.each([
    [
      { t: 'lserr', error: '[share_stopped] Le partage…' },
      { message: translate('files.shareStopped') },
    ],
    [{ t: 'lserr', error: '[share_changed]' }, { message: translate('files.shareChanged') }],
    [{ t: 'lsok', listing: 7 }, { message: errors.LISTING_TIMEOUT }],
    [
      { t: 'mkdirerr', error: 'no', code: 'denied' },
      { message: 'no', code: 'denied' },
    ],
    [{ t: 'mkdirerr', error: 'no', code: 'new' }, { code: 'io' }],
    [{ t: 'mkdirok', id: 'another' }, { code: 'no_reply' }],
  ])('%j fails the request with %j', async (answer, failure) => {
    const { engine, hear } = start();
    const asked = answer.t.startsWith('ls')
      ? engine.listRemote('')
      : engine.makeRemoteDir('C:', 'n');
    const failed = asked.catch((error: unknown) => error);
    hear(answer);
    await pass(20_000);
    expect(await failed).toMatchObject(failure);
  });

  test('a closed engine fails what waits, and takes nothing new', async () => {
    const { engine } = start();
    const listing = engine.listRemote('');
    engine.dispose('gone');
    await expect(listing).rejects.toThrow('gone');
    await expect(engine.upload('a', 'a', 1)).rejects.toThrow(errors.CHANNEL_CLOSED);
    expect(() => engine.download('a', 'a')).toThrow(errors.CHANNEL_CLOSED);
  });
});

describe('the two roles', () => {
  test.each([
    ['ls', { t: 'lserr', error: errors.NOT_SERVING }],
    ['get', { t: 'err', error: errors.NOT_SERVING }],
    ['mkdir', { t: 'mkdirerr', error: errors.NOT_SERVING, code: 'unsupported' }],
    ['rask', { t: 'cancel' }],
    ['begin', { t: 'cancel' }],
  ])('a viewer refuses "%s" and touches no file', async (t, answer) => {
    const invoke = jest.fn();
    const { hear, said, take } = start({ invoke });
    hear({ t, id: 'x', path: '/', name: 'a', size: 1 });
    take(1);
    hear({ t: 'end', id: 'x' });
    await pass();
    expect(said()).toEqual([{ id: 'x', ...answer }]);
    expect(invoke).not.toHaveBeenCalled();
  });

  test.each([
    [
      { t: 'ls', path: ':drives:' },
      { t: 'lsok', listing: { path: 'roots' } },
    ],
    [{ t: 'ls' }, { t: 'lsok', listing: { path: '/home' } }],
    [{ t: 'mkdir' }, { t: 'mkdirerr', code: 'unsupported' }],
    [
      { t: 'rask', name: 'a', size: 1000 },
      { t: 'rhas', offset: 400 },
    ],
    [
      { t: 'rask', name: 'a', size: 400 },
      { t: 'rhas', offset: 0 },
    ],
    [{ t: 'begin', name: 'a', size: 1000, offset: 400 }, { t: 'cancel' }],
  ])('a host answers %j with %j', async (request, answer) => {
    const { hear, said } = start({ hostSide: true });
    hear({ id: 'x', ...request });
    await pass();
    expect(said()).toMatchObject([answer]);
  });

  test('a host that is asked for very many listings at once gives some, and always the newest', async () => {
    const { hear, said } = start({ hostSide: true });
    for (let id = 0; id < 100; id += 1) hear({ t: 'ls', id: String(id), path: '' });
    await pass();
    const answers = said().map((answer) => JSON.stringify(answer));
    expect(answers).toHaveLength(100);
    const given = answers.filter((answer) => answer.includes('"lsok"'));
    expect([given.length, given.at(-1)]).toEqual([9, expect.stringContaining('"99"')]);
    hear({ t: 'ls', id: 'later', path: '' });
    await pass();
    expect(said().at(-1)).toMatchObject({ t: 'lsok', id: 'later' });
  });

  test('a listing too large for one message is cut short, and says so by its totals', async () => {
    const { hear, said, disk } = start({ hostSide: true });
    const items = Array.from({ length: 5000 }, (_, index) => entry(`صورة ${index}`));
    disk.list_directory.mockResolvedValue(listingOf('/', items));
    hear({ t: 'ls', id: 'x', path: '/' });
    await pass();
    expect(said()).toMatchObject([{ listing: { total_files: 5000 } }]);
    const kibibytes = Buffer.byteLength(JSON.stringify(said()[0])) / 1024;
    expect(kibibytes > 200 && kibibytes < 256).toBe(true);
  });

  test.each([
    [1000.7, 1000],
    [70_000, 0],
    [-5, 0],
    ['9', 0],
  ])(
    'a "get" from %j is served from %j, and a second one finds the host busy',
    async (offset, from) => {
      const { hear, said, bytesSent } = start({ hostSide: true }, 70_000);
      hear({ t: 'get', id: 'x', path: '/a', offset });
      hear({ t: 'get', id: 'y', path: '/a' });
      await pass();
      expect(said()).toEqual([
        { t: 'err', id: 'y', error: errors.HOST_BUSY },
        { t: 'begin', id: 'x', name: 'a', size: 70_000, offset: from || undefined },
        { t: 'end', id: 'x' },
      ]);
      expect(bytesSent()).toBe(70_000 - from);
    },
  );
});

test.each([
  ['begin', { t: 'begin', name: 'b', size: 1 }, { t: 'done', id: 'next' }],
  ['get', { t: 'get', path: '/a' }, { t: 'end', id: 'next' }],
])(
  'while a host still saves a file that its viewer has cancelled, a "%s" is answered',
  async (_what, request, answer) => {
    const { hear, take, said, disk } = start({ hostSide: true }, 1);
    disk.ft_close_write.mockReturnValueOnce(
      new Promise((save) => setTimeout(save, 60_000, '/saved/film')),
    );
    const send = (id: string) => {
      take(1);
      hear({ t: 'end', id });
    };
    hear({ t: 'begin', id: 'film', name: 'film.mp4', size: 1 });
    send('film');
    hear({ t: 'cancel', id: 'film' });
    hear({ id: 'next', ...request });
    send('next');
    await pass();
    expect(said().at(-1)).toMatchObject(answer);
    await pass(60_000);
    expect(said().at(-1)).toMatchObject({ t: 'done', id: 'film', savedPath: '/saved/film' });
  },
);

describe('sending', () => {
  test.each([
    [0, 90],
    [10 * MiB, 342],
    [20 * MiB, 600],
  ])(
    '%d bytes are not sent until the receiver says so; it has %d s of foreground',
    async (size, seconds) => {
      const { engine, hear, lastLine } = start({}, size);
      const sending = engine.upload('a', 'a', size);
      await pass();
      hear({ t: 'rcvd', bytes: size });
      await pass(100);
      await sending;
      engine.onAppBackground();
      await pass(3_600_000);
      engine.onAppForeground();
      await pass(seconds * 1000 - 200);
      expect(lastLine()).toMatchObject({ status: 'active', bytesTransferred: size });
      await pass(200);
      expect(lastLine()).toMatchObject({ status: 'failed', error: errors.ACK_TIMEOUT });
      hear({ t: 'done', savedPath: 'C:a' });
      expect(lastLine()).toMatchObject({ status: 'completed', savedPath: 'C:a' });
    },
  );

  test('it stays within 8 MiB of what was confirmed; a peer that confirms nothing gets 3 s, one that stops 90', async () => {
    const acked = start({}, 20 * MiB);
    const silent = start({}, 20 * MiB);
    for (const { engine } of [acked, silent]) void engine.upload('a', 'a', 20 * MiB);
    await pass(2900);
    expect([acked.bytesSent(), silent.bytesSent()]).toEqual([8 * MiB, 8 * MiB]);
    for (const bytes of [2 * MiB, MiB, -1]) acked.hear({ t: 'rcvd', bytes });
    await pass(60_000);
    expect([acked.bytesSent(), silent.bytesSent()]).toEqual([10 * MiB, 20 * MiB]);
    expect(acked.lastLine()).toMatchObject({ status: 'active', bytesTransferred: 2 * MiB });
    await pass(31_000);
    expect(acked.lastLine()).toMatchObject({ status: 'failed', error: errors.STALL_ERROR });
  });

  test.each([
    [2 * MiB, false, errors.STALL_ERROR],
    [1000, true, errors.STALL_ERROR_RESTRICTED],
  ])(
    '%d bytes into a stuck channel fail after 20 s that are not paused',
    async (size, isRestricted, error) => {
      const { engine, channel, said, lastLine, bytesSent } = start(
        { isLocallyRestricted: () => isRestricted },
        size,
      );
      channel.stalled = true;
      void engine.upload('a', 'a', size);
      await pass(15_000);
      expect(bytesSent()).toBeLessThanOrEqual(HIGH_WATER_MARK + CHUNK_SIZE);
      engine.pauseTransfer();
      await pass(60_000);
      engine.resumeTransfer();
      // A phone that slept for an hour between two checks has waited one second.
      jest.setSystemTime(Date.now() + 3_600_000);
      await pass(18_000);
      expect(engine.busy).toBe(true);
      await pass(3000);
      expect(lastLine()).toMatchObject({ status: 'failed', error });
      expect(said().at(-1)).toMatchObject({ t: 'cancel' });
    },
  );

  test('in the background, where no timer runs, the channel alone drives it', async () => {
    const { engine, channel, said } = start({}, 4 * MiB);
    engine.onAppBackground();
    jest.spyOn(globalThis, 'setTimeout').mockImplementation();
    void engine.upload('a', 'a', 4 * MiB);
    for (let round = 0; round < 10; round += 1) {
      channel.drain();
      channel.stalled = round < 3;
      await pass();
    }
    expect(said().at(-1)).toMatchObject({ t: 'end' });
  });

  test('files that are called off when all of them has left are still saved, each of them', async () => {
    const { engine, said, hear, lastLine } = start();
    for (const name of ['a', 'b']) {
      void engine.upload(name, name, 0);
      await pass(100);
      engine.cancel();
      expect(lastLine()).toMatchObject({ filename: name, status: 'cancelled' });
    }
    const ends = said().filter((message) => Reflect.get(Object(message), 't') === 'end');
    for (const [at, filename] of ['a', 'b'].entries()) {
      hear({ ...Object(ends[at]), t: 'done', savedPath: filename });
      expect(lastLine()).toMatchObject({ filename, status: 'completed' });
    }
  });

  test('a file that shrinks is never ended', async () => {
    const { engine, said, lastLine } = start({}, 70_000);
    await engine.upload('a', 'a', 80_000);
    expect(said()).toMatchObject([{ t: 'begin' }, { t: 'cancel' }]);
    expect(lastLine()).toMatchObject({ status: 'failed', error: errors.READ_ERROR });
  });

  test.each([
    [400, 600],
    [1000, 1000],
    [undefined, 1000],
  ])('resumed, with the answer %j, it sends %d of 1000 bytes', async (offset, rest) => {
    const { engine, hear, said, bytesSent } = start({}, 1000);
    void engine.upload('a', 'a', 1000, 'C:', 'old');
    expect(said()).toEqual([{ t: 'rask', id: 'old', name: 'a', size: 1000, destDir: 'C:' }]);
    if (offset) hear({ t: 'rhas', offset });
    await pass(3100);
    expect(bytesSent()).toBe(rest);
  });
});

describe('receiving', () => {
  test('a file is written in batches under the name that was asked for, and then confirmed', async () => {
    const { engine, beginDownload, take, hear, said, disk, lastLine } = start();
    beginDownload(4.5 * MiB);
    expect(() => engine.download('b', 'b')).toThrow(errors.ALREADY_BUSY);
    for (let chunk = 0; chunk < 72; chunk += 1) take(CHUNK_SIZE);
    hear({ t: 'err', id: 'another', error: 'no' });
    hear({ t: 'end' });
    engine.cancel();
    await pass();
    expect(disk.ft_open_write).toHaveBeenCalledWith(expect.objectContaining({ filename: 'a' }));
    expect(disk.ft_write_chunk).toHaveBeenCalledTimes(5);
    expect(said().slice(1)).toMatchObject([
      { t: 'rcvd', bytes: 4 * MiB },
      { t: 'rcvd', bytes: 4.5 * MiB },
      { t: 'done', savedPath: '/saved/a' },
    ]);
    expect(lastLine()).toMatchObject({ status: 'completed', savedPath: '/saved/a' });
  });

  test.each([
    [999, null, 'Fichier incomplet : 999 octets reçus sur 1000 annoncés.'],
    [1000, 'ft_open_write', 'disk full'],
    [1000, 'ft_write_chunk', 'disk full'],
    [1000, 'ft_close_write', 'disk full'],
  ] as const)(
    '%d of 1000 bytes, with %s failing: both ends hear "%s"',
    async (bytes, failing, error) => {
      const { beginDownload, take, hear, said, disk, lastLine } = start();
      if (failing) disk[failing].mockRejectedValue(new Error(error));
      beginDownload(1000);
      take(bytes);
      await pass();
      hear({ t: 'end' });
      await pass();
      expect(lastLine()).toMatchObject({ status: 'failed', error });
      expect(said().at(-1)).toMatchObject({ t: 'err', error });
      expect(disk.ft_abort_write).toHaveBeenCalled();
    },
  );

  test('a full disk stops the sender at once, not after the rest of the file', async () => {
    const { beginDownload, take, said, disk, lastLine } = start();
    disk.ft_write_chunk.mockRejectedValue(new Error('disk full'));
    beginDownload(100 * MiB);
    take(MiB);
    take(MiB);
    await pass();
    expect(said().slice(1)).toMatchObject([{ t: 'err', error: 'disk full' }]);
    expect(lastLine()).toMatchObject({ status: 'failed', error: 'disk full' });
  });

  test('a download that is cut between its last byte and its "end" is saved', async () => {
    const { engine, beginDownload, take, lastLine } = start();
    beginDownload(1000);
    take(1000);
    engine.dispose('gone');
    await pass();
    expect(lastLine()).toMatchObject({ status: 'completed', savedPath: '/saved/a' });
  });

  test('a disk that lags holds the acknowledgements back until it has caught up', async () => {
    const { beginDownload, take, said, disk } = start();
    disk.ft_write_chunk.mockImplementation(() => new Promise((done) => setTimeout(done, 1000)));
    beginDownload(100 * MiB);
    for (let chunk = 0; chunk < 16; chunk += 1) take(MiB);
    await pass(7500);
    expect(said().at(-1)).toMatchObject({ t: 'rcvd', bytes: 8 * MiB });
    await pass(1000);
    expect(said().at(-1)).toMatchObject({ t: 'rcvd', bytes: 16 * MiB });
  });

  test('a "begin" that comes after its deadline is still taken, but not after a cancel', async () => {
    const { engine, hear, said, lastLine } = start();
    engine.download('C:a', 'a');
    await pass(30_000);
    expect(lastLine()).toMatchObject({ status: 'failed', error: errors.BEGIN_TIMEOUT });
    hear({ t: 'begin', name: 'a', size: 0 });
    hear({ t: 'end' });
    await pass();
    expect(lastLine()).toMatchObject({ status: 'completed' });

    engine.download('C:a', 'a');
    engine.cancel();
    hear({ t: 'begin', name: 'a', size: 0 });
    expect([engine.busy, said().at(-1)]).toMatchObject([false, { t: 'cancel' }]);
  });

  test.each([
    [
      { size: 1000, offset: 400 },
      { resumePath: 'kept', resumeOffset: 400 },
    ],
    [{ size: 2000 }, { resumePath: 'kept', resumeOffset: 0 }],
    [{ size: 2000, offset: 400 }, null],
    [{ size: 1000, offset: 300 }, null],
  ])('resumed at 400 of 1000, a "begin" with %j opens %j', (begin, opened) => {
    const { engine, hear, said, disk, lastLine } = start();
    engine.download('C:a', 'a', undefined, KEPT);
    expect(said()).toEqual([{ t: 'get', id: 'old', path: 'C:a', offset: 400 }]);
    hear({ t: 'begin', name: 'a', ...begin });
    expect(disk.ft_open_write.mock.calls).toMatchObject(opened ? [[opened]] : []);
    expect(lastLine()?.error).toBe(opened ? undefined : errors.RESUME_MISMATCH_ERROR);
  });

  test('its owner can fail it at both ends with a text, and the engine lives on', async () => {
    const { engine, hear, take, said, disk } = start({ hostSide: true });
    hear({ t: 'begin', id: 'x', name: 'a', size: 9 });
    take(4);
    engine.cancel('restricted');
    take(5);
    hear({ t: 'end' });
    await pass();
    expect(said()).toEqual([{ t: 'err', id: 'x', error: 'restricted' }]);
    expect([engine.busy, disk.ft_abort_write.mock.calls.length]).toEqual([false, 1]);
  });
});

describe('pausing', () => {
  test('a sender stops at once, and only the side that paused lets it go on', async () => {
    const { engine, hear, said, lastLine, bytesSent } = start({}, 3 * MiB);
    void engine.upload('a', 'a', 3 * MiB);
    await Promise.resolve();
    await Promise.resolve();
    hear({ t: 'pause' });
    engine.pauseTransfer();
    engine.resumeTransfer();
    await pass(60_000);
    expect([bytesSent(), lastLine()?.paused, engine.canResumeTransfer]).toEqual([0, true, false]);

    hear({ t: 'resume' });
    engine.pauseTransfer();
    await pass(60_000);
    expect([bytesSent(), lastLine()?.paused, engine.canResumeTransfer]).toEqual([0, true, true]);
    hear({ t: 'resume' });
    engine.resumeTransfer();
    await pass(100);
    expect(said()).toMatchObject(['begin', 'pause', 'pause', 'resume', 'end'].map((t) => ({ t })));
  });

  test('a pause made while the offset is asked for is said again after the "begin"', async () => {
    const { engine, said, lastLine, bytesSent } = start({}, 1000);
    void engine.upload('a', 'a', 1000, undefined, 'old');
    engine.pauseTransfer();
    await pass(5000);
    expect(said().slice(-2)).toMatchObject([{ t: 'begin' }, { t: 'pause' }]);
    expect([bytesSent(), lastLine()?.paused]).toEqual([0, true]);
  });

  test('a receiver is paused once the bytes stop, and then never stalls', async () => {
    const { engine, beginDownload, take, lastLine } = start();
    beginDownload(1000);
    engine.pauseTransfer();
    take(1);
    await pass(5000);
    expect(lastLine()).toMatchObject({ pausePending: true });
    await pass(300_000);
    expect(lastLine()).toMatchObject({ status: 'active', paused: true });
  });

  test('a receiver whose peer sends on says so after three ticks, and goes on', async () => {
    const { engine, beginDownload, take, said, lastLine } = start();
    beginDownload(1000);
    engine.pauseTransfer();
    for (let tick = 0; tick < 3; tick += 1) {
      take(1);
      await pass(5000);
    }
    expect(lastLine()).toMatchObject({ status: 'active', pauseUnsupported: true });
    expect(engine.pauseState.stage).toBe('running');
    expect(said().at(-1)).toMatchObject({ t: 'resume' });
  });
});
