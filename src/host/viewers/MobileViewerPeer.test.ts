import { STALL_ERROR_RESTRICTED } from '#/files/engine/errors';
import { appFolder } from '#/files/phone/appFolder';
import { changeSharedDir, clearSharedDir } from '#/files/phone/sharedFolder';
import { LONGEST_RECONNECTION_MS } from '#/webrtc/reconnection/ReconnectController';
import { holdClock } from '../../../tests/unit/holdClock';
import { viewerOffer } from '../../../tests/unit/native/NativePeer';
import { capture } from '../../../tests/unit/native/nativeCapture';
import { lastPeer } from '../../../tests/unit/native/nativeWebRtc';
import { CACHE, documentOf, phoneDisk } from '../../../tests/unit/phoneDisk';
import { captureScreen, pass, startHost } from '../../../tests/unit/startHost';

holdClock();
beforeEach(() => phoneDisk.reset());

const drawing = (id: string, kind = 'arrow') => ({
  type: 'annotation',
  kind,
  id,
  points: [{ x: 0.5, y: 0.5 }],
  color: '#ffcc00',
  viewerId: 'somebody else',
});

test('sends the capture, and a new one to those who are there', async () => {
  const { host, enter, sent } = await startHost();
  const { peer } = await enter('ana');
  peer.findCandidate('road');
  expect(sent('ice:candidate')).toMatchObject([
    { targetId: 'ana', candidate: { candidate: 'road' } },
  ]);
  expect(peer.line('video')).toMatchObject({
    isSending: true,
    parameters: {
      encodings: [{ maxBitrate: 12_000_000 }],
      degradationPreference: 'MAINTAIN_RESOLUTION',
    },
  });
  await host.refreshVideoTrack(await captureScreen());
  expect(peer.line('video')?.track).toBe(capture.tracks[1]);
});

test('a viewer sees nothing and is not heard before it counts as in', async () => {
  const { host, request, connect } = await startHost();
  await request('ana', { unattended: true, sdp: viewerOffer({ speaks: true }) });
  const passes = () => [
    host.viewerCount(),
    lastPeer().line('video')?.isSending,
    lastPeer().line('audio')?.isPlayed,
  ];
  // Its picture's line may be up by now, without the others.
  lastPeer().become('connecting');
  await host.refreshVideoTrack(await captureScreen());
  expect(passes()).toEqual([0, false, false]);
  await connect();
  expect(passes()).toEqual([1, true, true]);
  expect(lastPeer().line('video')?.track).toBe(capture.tracks[1]);
});

test('a voice that could not be silenced is not let in', async () => {
  const { request } = await startHost();
  const sdp = viewerOffer({ speaks: ['voice', 'voice'] });
  await request('ana', { unattended: true, sdp });
  expect(lastPeer().isClosed).toBe(true);
});

test("a viewer's voice is given to the owner, and let go with the peer", async () => {
  const { enter, told } = await startHost();
  const { peer } = await enter('ana', { sdp: viewerOffer({ speaks: true }) });
  peer.channel('hid').close();
  await pass();
  expect(told('onRemoteAudioStream')).toEqual([
    ['ana', expect.anything()],
    ['ana', null],
  ]);
  expect([peer.isClosed, capture.streams.size]).toEqual([true, 1]);
});

test('a viewer whose channel opens before its connection says so is counted before it is heard', async () => {
  const { host, request } = await startHost();
  await request('ana', { unattended: true });
  lastPeer().openChannel('hid');
  expect(host.viewerCount()).toBe(1);
});

test('a viewer who comes late is told the whole state, once and in order', async () => {
  const { host, enter } = await startHost();
  expect(host.sendScreenInfo(1080, 2400)).toBe(false);
  const ana = await enter('ana');
  host.sendControlState(true);
  host.sendTorchState(true, true);
  host.sendVideoSource('camera');
  host.sendBlackScreen(false, 'denied');
  expect(host.sendScreenInfo(2400, 1080)).toBe(true);
  await ana.say(drawing('arrow'), 'annot');
  await ana.say(drawing('dot', 'laser'), 'annot');

  const ben = await enter('ben');
  expect(await ben.heard()).toEqual([
    { type: 'host_info', platform: 'android' },
    { type: 'host_auto_accept', enabled: true },
    { type: 'screen_info', width: 2400, height: 1080 },
    { type: 'black_screen', on: false, error: 'denied' },
    { type: 'video_source', source: 'camera' },
    { type: 'torch_state', on: true, available: true },
    { type: 'control_state', available: true },
    { type: 'posture_state', viewOnly: false, permLevel: 'full' },
  ]);
  expect(ben.peer.channel('annot').heard()).toMatchObject([{ id: 'arrow', viewerId: 'ana' }]);
});

test('a phone without the module for it says that it cannot be controlled', async () => {
  const { enter } = await startHost();
  const ana = await enter('ana');
  expect(await ana.heard('control_state')).toMatchObject([{ available: false }]);
});

test.each([
  [
    { type: 'hid', kind: 'key_down', key: 'é' },
    'onGesture',
    [{ type: 'text', text: 'é' }, 'ana'],
    'controlling',
  ],
  [{ type: 'black_screen', on: true }, 'onBlackScreen', true, 'controlling'],
  [{ type: 'torch', on: true }, 'onTorch', true, 'controlling'],
  [{ type: 'android_action', action: 'home' }, 'onAndroidAction', ['home', 'ana'], 'controlling'],
  [
    { type: 'collect_telemetry', requestId: 't' },
    'onCollectTelemetry',
    ['ana', 't'],
    'controlling',
  ],
  [
    { type: 'run_approved_script', requestId: 'r' },
    'onRunScript',
    ['ana', 'r', '', ''],
    'controlling',
  ],
  [{ type: 'clipboard', text: 'copied' }, 'onClipboardMessage', 'copied', 'unrestricted'],
  [{ type: 'chat', text: 'hello' }, 'onChatMessage', ['ana', 'hello'], 'all'],
  [{ type: 'mic_state', on: true }, 'onMicState', ['ana', true], 'all'],
  [{ type: 'watermark', identity: 'A', required: true }, 'onWatermarkChanged', 'A', 'all'],
  [{ type: 'android_action', action: 'reboot' }, 'onAndroidAction', null, 'nobody'],
  [{ type: 'torch', on: 'yes' }, 'onTorch', null, 'nobody'],
] as const)('%j', async (message, slot, report, heardFrom) => {
  const { enter, told } = await startHost();
  const ana = await enter('ana');
  await ana.say('{"type":');
  await ana.say({ type: 'view_only', on: 1 });
  await ana.say(message);
  await ana.say({ type: 'perm_level', level: 'no_files_clipboard' });
  await ana.say(message);
  await ana.say({ type: 'perm_level', level: 'full' });
  await ana.say({ type: 'view_only', on: true });
  await ana.say(message);
  const times = { nobody: 0, unrestricted: 1, controlling: 2, all: 3 }[heardFrom];
  expect(told(slot)).toEqual(Array(times).fill(report));
});

test("no viewer touches what it doesn't see, nor answers for the phone's user", async () => {
  const { host, enter, request, told } = await startHost();
  const ana = await enter('ana');
  const [down, up] = ['mouse_down', 'mouse_up'].map((kind) => ({ type: 'hid', kind, x: 9, y: 9 }));
  const tries = async () => {
    for (const message of [down, up, { type: 'android_action', action: 'home' }]) {
      await ana.say(message ?? {});
    }
    return told('onGesture').length + told('onAndroidAction').length;
  };
  expect(await tries()).toBe(2);

  host.sendVideoSource('camera');
  expect(await tries()).toBe(0);
  await ana.say({ type: 'torch', on: true });
  expect(told('onTorch')).toEqual([true]);
  host.sendVideoSource('screen');
  expect(await tries()).toBe(2);

  await request('eve');
  expect([await tries(), host.obeysInput('ana')]).toEqual([0, false]);
  // In the background its prompt doesn't stand on the screen.
  host.onAppBackground();
  expect(await tries()).toBe(2);
  host.onAppForeground();
  await ana.say(down ?? {});
  host.declineConsent('eve');
  await ana.say(up ?? {});
  expect(told('onGesture')).toEqual([]);
  expect(await tries()).toBe(2);
});

test('who says more than a hand can is turned out, and asked about again; a long text is typed whole', async () => {
  const { enter, request, told } = await startHost();
  const ana = await enter('ana');
  const hid = ana.peer.channel('hid');
  for (let second = 0; second < 3; second += 1) {
    for (let said = 0; said < 100; said += 1) hid.say({ type: 'view_only', on: false });
    await pass(1000);
  }
  for (let key = 0; key < 5000; key += 1) hid.say({ type: 'hid', kind: 'key_down', key: 'a' });
  expect([ana.peer.isClosed, told('onGesture').length]).toEqual([false, 5000]);

  for (let line = 0; line < 4000; line += 1) hid.say({ type: 'chat', text: 'again' });
  await pass();
  expect([ana.peer.isClosed, told('onChatMessage').length]).toEqual([true, 100]);
  await request('ana');
  expect(told('onConsentRequest')).toHaveLength(1);
});

test.each([
  ['keys', 'hid', { type: 'hid', kind: 'key_down', key: 'a' }],
  ['messages that mean nothing', 'annot', 'x'],
  ['requests for files', 'file', { t: 'get', id: 'one', path: 'none' }],
  ['messages that nobody hears', 'term', 'x'],
])('who never stops sending %s is turned out', async (_what, label, message) => {
  const { enter } = await startHost();
  const { peer } = await enter('ana');
  for (let sent = 0; sent < 60_000; sent += 1) peer.channel(label).say(message);
  expect(peer.isClosed).toBe(false);
  peer.channel(label).say(message);
  await pass();
  expect(peer.isClosed).toBe(true);
});

test('who opens channels without end is turned out', async () => {
  const { enter } = await startHost();
  const { peer } = await enter('ana');
  for (let opened = 0; opened < 16; opened += 1) peer.openChannel(`more ${opened}`);
  await pass();
  expect(peer.isClosed).toBe(true);
});

test('each viewer has its own rights, and gets only its own answers', async () => {
  const { host, enter } = await startHost();
  const [ana, ben, cy] = [await enter('ana'), await enter('ben'), await enter('cy')];
  await ben.say({ type: 'view_only', on: true });
  await cy.say({ type: 'perm_level', level: 'no_files_clipboard' });
  expect([host.viewOnlyViewers(), host.noFilesClipboardViewers()]).toEqual([['ben'], ['cy']]);
  expect((await ben.heard()).at(-1)).toEqual({
    type: 'posture_state',
    viewOnly: true,
    permLevel: 'full',
  });
  await Promise.all([ana.heard(), cy.heard()]);

  host.sendChat('hello');
  host.sendClipboard('secret');
  host.sendTelemetryResult('cy', 't', 'report');
  const chat = { type: 'chat', text: 'hello' };
  expect(await ana.heard()).toEqual([chat, { type: 'clipboard', text: 'secret' }]);
  expect(await ben.heard()).toEqual([chat]);
  expect(await cy.heard()).toEqual([
    chat,
    { type: 'telemetry_result', requestId: 't', telemetry: 'report' },
  ]);
  expect(host.sendRunScriptResult('gone', 'r', -1, '', '')).toBe(false);
});

test("sound doesn't pile up behind a viewer that can't keep up", async () => {
  const { host, enter } = await startHost();
  const quick = (await enter('ana')).peer.channel('audio');
  const slow = (await enter('ben')).peer.channel('audio');
  slow.stalled = true;
  for (let packet = 0; packet < 100; packet += 1) {
    host.sendAudioPacket(new Uint8Array(20_000).subarray(10_000));
    await pass();
  }
  slow.drain();
  expect(quick.heard()).toEqual(Array(100).fill(new Uint8Array(10_000)));
  expect(slow.heard().length).toBeLessThan(30);
});

test('drawings and watermarks go to the others, and leave with their viewer', async () => {
  const { enter, told } = await startHost();
  const [ana, ben] = [await enter('ana'), await enter('ben')];
  const mark = (identity: string) => ({ type: 'watermark', identity, required: true });
  await ana.say(mark('A'));
  await ben.say(mark('B'));
  await ana.say(mark('A2'));
  await ben.say(drawing('arrow'), 'annot');
  expect(ben.peer.channel('annot').heard()).toEqual([]);
  ben.peer.become('failed');
  await pass();
  ana.peer.become('failed');
  expect(ana.peer.channel('annot').heard()).toMatchObject([
    { kind: 'arrow', viewerId: 'ben' },
    { kind: 'clear', viewerId: 'ben' },
  ]);
  expect(told('onWatermarkChanged')).toEqual(['A', 'B', 'B', 'A2', null]);
});

test('mask and torch go with the last viewer, also a mask that comes after it', async () => {
  const { host, enter, told } = await startHost();
  const [ana, ben] = [await enter('ana'), await enter('ben')];
  host.sendBlackScreen(true);
  host.sendTorchState(true, true);
  ana.peer.become('failed');
  expect([told('onBlackScreen'), told('onTorch')]).toEqual([[], []]);
  ben.peer.become('failed');
  expect([told('onBlackScreen'), told('onTorch')]).toEqual([[false], [false]]);

  host.sendBlackScreen(true);
  expect(told('onBlackScreen')).toEqual([false]);
  const heard = await (await enter('cy')).heard();
  expect(heard).toContainEqual({ type: 'torch_state', on: false, available: true });
  expect(heard).not.toContainEqual(expect.objectContaining({ type: 'black_screen' }));
});

describe("the phone's files", () => {
  const begin = { t: 'begin', id: 'one' };

  async function shareDocs(files: number, content: string, fields: object = {}) {
    phoneDisk.folderToPick = 'Docs';
    await changeSharedDir();
    for (let number = 0; number < files; number += 1) {
      phoneDisk.put(documentOf('Docs', `Docs/${number}.txt`), content);
    }
    const { enter } = await startHost();
    const ana = await enter('ana', fields);
    return { ana, channel: ana.peer.channel('file') };
  }
  afterEach(clearSharedDir);

  test('a large folder reaches a viewer who takes only short messages', async () => {
    const sdp = viewerOffer({ longestMessage: null });
    const { ana, channel } = await shareDocs(600, 'x', { sdp });
    await ana.say({ t: 'ls', id: 'list', path: '' }, 'file');
    const [answer] = channel.heard();
    expect(answer).toMatchObject({ t: 'lsok', listing: { total_files: 600 } });
    expect(Buffer.byteLength(JSON.stringify(answer))).toBeGreaterThan(60_000);
  });

  test('a download that was called off holds no document open', async () => {
    const { ana, channel } = await shareDocs(1, 'x'.repeat(2_000_000));
    channel.stalled = true;
    await ana.say({ t: 'get', id: 'one', path: documentOf('Docs', 'Docs/0.txt') }, 'file');
    channel.drain(1);
    expect([channel.heard(), phoneDisk.openHandles]).toMatchObject([[begin], 1]);
    await ana.say({ t: 'cancel', id: 'one' }, 'file');
    expect(phoneDisk.openHandles).toBe(0);
  });
});

test('while nobody is shown the phone, its files stay there, and what comes still arrives', async () => {
  const { host, enter } = await startHost();
  const [ana, ben] = [await enter('ana'), await enter('ben')];
  const [fetching, sending] = [ana.peer.channel('file'), ben.peer.channel('file')];
  const path = `${appFolder()}diary.txt`;
  phoneDisk.put(path, new Uint8Array(4_000_000));
  fetching.stalled = true;
  await ana.say({ t: 'get', id: 'out', path }, 'file');
  await ben.say({ t: 'begin', id: 'in', name: 'notes.txt', size: 2 }, 'file');
  await ben.say(new Uint8Array(1), 'file');

  capture.tracks[0]?.end();
  host.sendCaptureReauth(true);
  fetching.stalled = false;
  fetching.drain();
  await ana.say({ t: 'resume', id: 'out' }, 'file');
  await pass(5000);
  const bytes = () =>
    fetching
      .heard()
      .reduce<number>((sum, one) => sum + (one instanceof Uint8Array ? one.length : 0), 0);
  const before = bytes();
  await ben.say(new Uint8Array(1), 'file');
  await ben.say({ t: 'end', id: 'in' }, 'file');
  expect(sending.heard().at(-1)).toMatchObject({ t: 'done', id: 'in' });

  await ben.say({ t: 'ls', id: 'list', path: '' }, 'file');
  await ben.say({ t: 'get', id: 'more', path }, 'file');
  const error = expect.stringContaining('[share_stopped]');
  expect(sending.heard()).toEqual([
    { t: 'lserr', id: 'list', error },
    { t: 'err', id: 'more', error },
  ]);
  await ben.say({ t: 'rask', id: 'next', name: 'more.txt', size: 2 }, 'file');
  await ben.say({ t: 'begin', id: 'next', name: 'more.txt', size: 2 }, 'file');
  await ben.say(new Uint8Array(2), 'file');
  await ben.say({ t: 'end', id: 'next' }, 'file');
  expect(sending.heard().at(-1)).toMatchObject({ t: 'done', id: 'next' });

  await host.refreshVideoTrack(await captureScreen());
  await pass(5000);
  expect(before).toBeLessThan(2_000_000);
  expect(before + bytes()).toBe(4_000_000);
});

describe('an upload under way', () => {
  type Host = Awaited<ReturnType<typeof startHost>>['host'];

  async function halfUploaded() {
    const run = await startHost();
    const ana = await run.enter('ana');
    await ana.say({ t: 'begin', id: 'one', name: 'notes.txt', size: 2000 }, 'file');
    await ana.say(new Uint8Array(1000), 'file');
    await pass(500);
    ana.peer.channel('file').heard();
    return { ...run, ana };
  }

  test('ends when its viewer turns restricted, and leaves the engine free', async () => {
    const { ana } = await halfUploaded();
    const files = ana.peer.channel('file');
    await ana.say({ type: 'perm_level', level: 'no_files_clipboard' });
    await ana.say({ t: 'ls', id: 'list', path: '' }, 'file');
    expect(files.heard()).toEqual([{ t: 'err', id: 'one', error: STALL_ERROR_RESTRICTED }]);

    await ana.say({ type: 'perm_level', level: 'full' });
    await ana.say({ t: 'begin', id: 'two', name: 'notes.txt', size: 3 }, 'file');
    await ana.say(new Uint8Array(3), 'file');
    await ana.say({ t: 'end', id: 'two' }, 'file');
    expect(files.heard().at(-1)).toMatchObject({ t: 'done', id: 'two' });
  });

  test.each([
    ['at once', false],
    ['after a tunnel', true],
  ])('goes on when its viewer, and nobody else, is back %s', async (_when, wasGone) => {
    const { ana, enter, host } = await halfUploaded();
    if (wasGone) {
      ana.peer.become('disconnected');
      await pass(LONGEST_RECONNECTION_MS);
      host.heartbeat();
    }
    for (const [hostId, offset] of [
      ['eve', 0],
      ["ana's account", 1000],
    ]) {
      const again = await enter('ana', { hostId });
      await again.say({ t: 'rask', id: 'one', name: 'notes.txt', size: 2000 }, 'file');
      expect(again.peer.channel('file').heard()).toEqual([{ t: 'rhas', id: 'one', offset }]);
    }
  });

  test.each([
    [
      'its viewer stays away',
      (host: Host) => host.heartbeat(Date.now() + 2 * LONGEST_RECONNECTION_MS),
    ],
    ['sharing stops', (host: Host) => host.disconnect()],
  ])('leaves nothing on the phone when %s', async (_what, happen) => {
    const { ana, host } = await halfUploaded();
    ana.peer.become('failed');
    await pass();
    expect(phoneDisk.filesIn(CACHE)).toHaveLength(1);
    happen(host);
    await pass();
    expect([phoneDisk.filesIn(CACHE), phoneDisk.openHandles]).toEqual([[], 0]);
  });
});
