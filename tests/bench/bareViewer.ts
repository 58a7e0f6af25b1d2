// The least that it takes to see and ask a remote computer, written straight down: what the app's own
// connection is measured beside. It runs in a page of the lab.

export type BareViewer = {
  peer: RTCPeerConnection;
  hid: RTCDataChannel;
  video: RTCDataChannel;
  /** From the first knock at the server to a decoded picture. */
  pictureAfterMs: number;
  /**
   * Closes the connection and the socket. Whoever called connectBare() has to call it, as nothing
   * else here does.
   */
  leave: () => void;
};

export type Asked = { token: string; viewerId: string; hostId: string };

/**
 * Runs inside a page, so it may use only its argument and what the browser offers. It resolves
 * after one picture has been decoded, and waits as long as none comes.
 */
export async function connectBare({ token, viewerId, hostId }: Asked): Promise<BareViewer> {
  const start = performance.now();
  const socket = new WebSocket(`ws://${location.host}/socket.io/?EIO=4&transport=websocket`);
  const say = (event: string, payload: object) =>
    socket.send(`42/signaling,${JSON.stringify([event, payload])}`);
  const peer = new RTCPeerConnection();
  const hid = peer.createDataChannel('hid');
  // Unordered and never resent: a lost piece of an old frame doesn't hold up the newer ones.
  const video = peer.createDataChannel('video', { ordered: false, maxRetransmits: 0 });
  video.binaryType = 'arraybuffer';
  peer.onicecandidate = ({ candidate }) => {
    if (candidate) say('ice:candidate', { candidate, targetId: hostId });
  };
  // Candidates that overtake the answer. While setRemoteDescription() is still at work the handler
  // can run again, and remoteDescription is still null, so those land here too and are added right
  // after.
  const early: RTCIceCandidateInit[] = [];
  socket.onmessage = async ({ data }: MessageEvent<string>) => {
    if (data === '2') socket.send('3');
    if (data.startsWith('0')) socket.send(`40/signaling,${JSON.stringify({ token })}`);
    if (data.startsWith('40/signaling')) {
      say('client:register', { clientId: viewerId });
      // Makes the offer itself. The channels had to be created before it, to be part of it.
      await peer.setLocalDescription();
      say('connection:request', { clientId: hostId, sdp: peer.localDescription?.sdp });
    }
    if (!data.startsWith('42/signaling')) return;
    const [event, payload] = JSON.parse(data.slice(data.indexOf('[')));
    if (event === 'sdp:answer') {
      await peer.setRemoteDescription({ type: 'answer', sdp: payload.sdp });
      for (const candidate of early) await peer.addIceCandidate(candidate);
    } else if (event === 'ice:candidate') {
      if (peer.remoteDescription) await peer.addIceCandidate(payload.candidate);
      else early.push(payload.candidate);
    }
  };
  // Takes the first message alone; afterwards the caller may put its own handler on `video`.
  const frame = await new Promise<ArrayBuffer>((resolve) => {
    video.onmessage = ({ data }) => resolve(data);
  });
  // The image starts after 12 bytes of header. Decoding it is part of the measured time, and data
  // that is no image rejects the whole call.
  await createImageBitmap(new Blob([frame.slice(12)]));
  const pictureAfterMs = performance.now() - start;
  const leave = () => {
    peer.close();
    socket.close();
  };
  return { peer, hid, video, pictureAfterMs, leave };
}
