// The phone's WebRTC, over the library's own JavaScript.
import { binaryOf, bytesOf, EncodedBytes } from '#/common/binary';
import { viewerOffer } from '../../../tests/unit/native/NativePeer';
import { lastPeer } from '../../../tests/unit/native/nativeWebRtc';
import type { DataChannel } from './peerTypes';
import { captureMicrophone, createPeerConnection } from './webrtc';

/**
 * Resolves after the promise callbacks that are already queued have run.
 */
const nativeThread = () => new Promise((resolve) => setImmediate(resolve));

function connect() {
  const connection = createPeerConnection({ iceServers: [], iceCandidatePoolSize: 0 });
  return { connection, peer: lastPeer() };
}

/**
 * Opened at once, because `send` throws on a channel that is not open.
 */
function madeHere() {
  const { connection, peer } = connect();
  const channel = connection.createDataChannel('file', { ordered: true });
  peer.channel('file').open();
  return { channel, link: peer.channel('file') };
}

/**
 * The listener has to be there before the channel comes. `mendConnection` added its own first, so
 * the channel collected here is already the counted one.
 */
function arrived() {
  const { connection, peer } = connect();
  const channels: DataChannel[] = [];
  connection.addEventListener('datachannel', ({ channel }) => channels.push(channel));
  const link = peer.openChannel('file');
  const [channel] = channels;
  if (!channel) throw new Error('No channel has arrived');
  return { channel, link };
}

test.each([
  ['is made here', madeHere],
  ['arrives', arrived],
])('a channel that %s knows what waits, and tells once that little does', async (_, open) => {
  const { channel, link } = open();
  const lows: number[] = [];
  channel.bufferedAmountLowThreshold = 100;
  channel.addEventListener('bufferedamountlow', () => lows.push(channel.bufferedAmount));
  link.stalled = true;
  // Counted in UTF-8, not in characters: two quotes of 1 byte, 2 for the accented letter and 4 for
  // the emoji make 8.
  channel.send('"é😀"');
  for (const bytes of [1000, 60, 40]) channel.send(new ArrayBuffer(bytes));
  await nativeThread();

  const waiting = [channel.bufferedAmount];
  for (let step = 0; step < 4; step += 1) {
    link.drain(1);
    waiting.push(channel.bufferedAmount);
  }
  // 8 + 1000 + 60 + 40 = 1108, then each step takes off one message in the order sent. Only the
  // step from 1100 to 100 crosses the threshold, since 100 is no longer above it; at 40 and 0 the
  // count was already low, so no second call comes.
  expect(waiting).toEqual([1108, 1100, 100, 40, 0]);
  expect(lows).toEqual([100]);
});

// Fails when an update of the library decodes by other means: the app would work, and stand still
// whenever much moves on a remote screen (libraryBase64.ts).
test.each([
  ['is made here', madeHere],
  ['arrives', arrived],
])('the library leaves the bytes of a channel that %s as they came', async (_, open) => {
  const { channel, link } = open();
  const heard: unknown[] = [];
  channel.addEventListener('message', ({ data }) => heard.push(data));
  // Lengths 1, 2 and 3 end in two, one and no Base64 padding signs. The last is the most that may
  // be sent while no description has stated a limit.
  for (const length of [1, 2, 3, 65_536]) {
    // 251 is no divisor of a power of two, so bytes that slip by a block of such a size would
    // show.
    const bytes = Uint8Array.from({ length }, (_, at) => at % 251);
    link.say(bytes);
    channel.send(bytes.buffer);
    await nativeThread();
    const data = heard.pop();
    expect(data).toBeInstanceOf(EncodedBytes);
    expect(data).toHaveLength(length);
    expect([binaryOf(data)].map((binary) => binary && bytesOf(binary))).toEqual([bytes]);
    expect(link.heard()).toEqual([bytes]);
  }
});

test('a channel refuses what it could only drop', () => {
  const early = connect().connection.createDataChannel('file', { ordered: true });
  const { channel: closing } = madeHere();
  closing.close();
  // The first was never opened. The second was open, but counts as closing from the moment `close`
  // is called, whatever the library still says. A refused message must not add to what waits.
  for (const channel of [early, closing]) {
    expect(() => channel.send('{}')).toThrow('not open');
    expect(channel.bufferedAmount).toBe(0);
  }
});

// An end that states nothing gets the default, 0 means any number, and both 0 and a huge number
// are cut to what WebRTC itself takes.
test.each<[stated: number | null, longest: number]>([
  [1000, 1000],
  [null, 65_536],
  [0, 262_144],
  [1_000_000_000, 262_144],
])(
  'a message that is longer than the other end takes is refused, and costs no channel: %p',
  async (longestMessage, longest) => {
    const { connection, peer } = connect();
    const made = connection.createDataChannel('file', { ordered: true });
    const { sdp = '' } = await connection.createOffer();
    await connection.setLocalDescription({ type: 'offer', sdp });
    // The channel was made before this limit was known. It asks for the limit at each `send`, so
    // the new one holds for it too.
    await connection.setRemoteDescription({
      type: 'answer',
      sdp: peer.hostAnswer({ longestMessage }),
    });
    peer.channel('file').open();

    // Each letter takes 2 bytes: for a limit of 1000 these are 501 letters but 1002 bytes, so a
    // count of characters would let them through.
    expect(() => made.send('é'.repeat(longest / 2 + 1))).toThrow('too long');
    expect(made.bufferedAmount).toBe(0);
    // Exactly the limit still passes; only more is refused.
    made.send(new ArrayBuffer(longest));
    await nativeThread();
    expect([made.readyState, peer.channel('file').heard()]).toMatchObject([
      'open',
      [{ length: longest }],
    ]);
  },
);

test('so is one from a host to its viewer', async () => {
  const { connection, peer } = connect();
  const channels: DataChannel[] = [];
  connection.addEventListener('datachannel', ({ channel }) => channels.push(channel));
  await connection.setRemoteDescription({
    type: 'offer',
    sdp: viewerOffer({ longestMessage: 1000 }),
  });
  peer.openChannel('hid');
  // One byte over the limit that the offer stated. Had no channel arrived, nothing would throw and
  // the test would fail.
  expect(() => channels[0]?.send('x'.repeat(1001))).toThrow('too long');
});

test('a late offer or description fails, and does not end the app', async () => {
  const { connection, peer } = connect();
  connection.close();
  await nativeThread();
  await expect(connection.createOffer()).rejects.toThrow();
  const late = { type: 'answer', sdp: peer.hostAnswer() } as const;
  await expect(connection.setRemoteDescription(late)).rejects.toThrow();
});

test('a voice that its line does not take is a failure', async () => {
  const { connection, peer } = connect();
  const { sender } = connection.addTransceiver('audio', { direction: 'sendonly' });
  const [track = null] = (await captureMicrophone()).getAudioTracks();
  // Set once the line exists and before the track is offered. The line starts inactive, and
  // `replaceTrack` finds out by reading the parameters back after setting them.
  for (const line of peer.lines) line.refusesParameters = true;
  await expect(sender.replaceTrack(track)).rejects.toThrow();
});
