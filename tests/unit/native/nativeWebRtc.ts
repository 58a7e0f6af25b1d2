// The native module under the WebRTC library's JavaScript: it answers, keeps silent and falls where
// the library's Java does.
import { crashes, onNativeThread } from './bridge';
import { NativeChannel } from './NativeChannel';
import type { Direction, Kind, NativeLine, SenderParameters } from './NativeLine';
import { type Description, NativePeer } from './NativePeer';
import { captureCalls, localTrack, setLocalTrackEnabled } from './nativeCapture';

type LineOptions = { direction?: Direction; sendEncodings?: SenderParameters['encodings'] };

/** Every peer connection that the app has made in this test, oldest first. */
export const peers: NativePeer[] = [];

export function lastPeer(): NativePeer {
  const peer = peers.at(-1);
  if (!peer) throw new Error('The app has made no peer connection');
  return peer;
}

const find = (id: number) => peers.find((peer) => peer.id === id && !peer.isDisposed);

const channelOf = (id: number, reactTag: string) =>
  find(id)?.channels.find((channel) => channel.reactTag === reactTag);

/** Answers from the native thread, or refuses once the connection is closed. */
async function ask<Answer>(id: number, work: (peer: NativePeer) => Answer): Promise<Answer> {
  await Promise.resolve();
  const peer = find(id);
  if (!peer || peer.isClosed) throw new Error('PeerConnection not found');
  return work(peer);
}

/** Two calls don't look whether the connection is still there. */
function askBlindly<Answer>(id: number, work: (peer: NativePeer) => Answer): Promise<Answer> {
  onNativeThread(() => {
    if (!find(id)) crashes.push(new Error('NullPointerException: the connection is disposed'));
  });
  return ask(id, work);
}

function senderOf(peer: NativePeer, senderId: string): NativeLine {
  const line = peer.lines.find((one) => one.senderId === senderId);
  if (!line) throw new Error('Could not get sender');
  return line;
}

function placed(peer: NativePeer, line: NativeLine) {
  const transceiver = line.describe();
  return { transceiverOrder: peer.lines.indexOf(line), transceiver, sender: transceiver.sender };
}

function negotiated(peer: NativePeer, sdpInfo: Description, added: NativeLine[] = []) {
  return {
    sdpInfo,
    newTransceivers: added.map((line) => placed(peer, line)),
    transceiversInfo: peer.lines.map((line) => ({
      transceiverId: line.senderId,
      mid: line.mid,
      senderRtpParameters: line.describeParameters(),
      receiverRtpParameters: line.describeParameters(),
    })),
  };
}

async function statsOf(id: number): Promise<string> {
  return JSON.stringify(find(id)?.stats.map((entry) => [entry.id, entry]) ?? []);
}

export const webRtcModule = {
  ...captureCalls,
  addListener() {},
  removeListeners() {},

  peerConnectionInit(configuration: unknown, id: number) {
    peers.push(new NativePeer(id, configuration));
    return true;
  },
  peerConnectionSetConfiguration(configuration: unknown, id: number) {
    onNativeThread(() => Object.assign(find(id) ?? {}, { configuration }));
  },
  peerConnectionClose: (id: number) => onNativeThread(() => find(id)?.close()),
  peerConnectionDispose(id: number) {
    onNativeThread(() => Object.assign(find(id) ?? {}, { isDisposed: true }));
  },
  peerConnectionGetStats: statsOf,
  senderGetStats: statsOf,

  peerConnectionCreateOffer: (id: number) =>
    askBlindly(id, (peer) => negotiated(peer, peer.create('offer'))),
  peerConnectionCreateAnswer: (id: number) =>
    ask(id, (peer) => negotiated(peer, peer.create('answer'))),
  peerConnectionSetLocalDescription: (id: number, description: Description) =>
    ask(id, (peer) => {
      peer.setLocal(description);
      return negotiated(peer, description);
    }),
  peerConnectionSetRemoteDescription: (id: number, description: Description) =>
    askBlindly(id, (peer) => negotiated(peer, description, peer.setRemote(description))),
  peerConnectionAddICECandidate: (id: number, { candidate }: { candidate: string }) =>
    ask(id, (peer) => {
      if (!peer.remote) throw new Error('The remote description was null');
      peer.candidates.push(candidate);
      return peer.remote;
    }),

  peerConnectionAddTransceiver(id: number, { type, init }: { type: Kind; init: LineOptions }) {
    const peer = find(id);
    return peer
      ? placed(peer, peer.addLine(type, init.direction ?? 'sendrecv', init.sendEncodings))
      : null;
  },
  peerConnectionAddTrack(id: number, trackId: string) {
    const peer = find(id);
    const track = localTrack(trackId);
    return peer && track ? placed(peer, peer.addTrack(track)) : null;
  },
  senderReplaceTrack: (id: number, senderId: string, trackId: string | null) =>
    ask(id, (peer) => {
      senderOf(peer, senderId).setTrack(localTrack(trackId));
    }),
  senderSetParameters: (id: number, senderId: string, parameters: SenderParameters) =>
    ask(id, (peer) => {
      const line = senderOf(peer, senderId);
      line.setParameters(parameters);
      return line.describeParameters();
    }),

  createDataChannel(id: number, label: string, options: NativeChannel['options']) {
    const peer = find(id);
    if (!peer || peer.isClosed) return null;
    const channel = new NativeChannel(peer, label, options);
    peer.channels.push(channel);
    return channel.describe();
  },
  dataChannelSend(id: number, reactTag: string, data: string, type: 'text' | 'binary') {
    onNativeThread(() => channelOf(id, reactTag)?.send(data, type));
  },
  dataChannelClose(id: number, reactTag: string) {
    onNativeThread(() => channelOf(id, reactTag)?.close());
  },
  dataChannelDispose() {},

  mediaStreamTrackSetEnabled(id: number, trackId: string, enabled: boolean) {
    onNativeThread(() => {
      const line = find(id)?.lines.find((one) => one.receiverId === trackId);
      if (line) line.isPlayed = enabled;
      else setLocalTrackEnabled(trackId, enabled);
    });
  },
};
