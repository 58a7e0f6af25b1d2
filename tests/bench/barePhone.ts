// The least that it takes to send a phone's picture and to see it, written straight down: what the app
// as a host is measured beside, and with. It runs in a page of the lab.

type Heard = {
  /**
   * Covers several messages at once, so which fields are there depends on the event: a request is
   * read for `viewerId` and `sdp`, an answer for `sdp`, a candidate for `fromId` and `candidate`.
   */
  viewerId: string;
  fromId: string;
  sdp: string;
  candidate: RTCIceCandidateInit;
};

/**
 * Takes nothing but a type from outside its own body, so its source can run in a page by itself.
 * Keep it so: an imported value or a module constant would be undefined there.
 */
export function bareEnds(token: string) {
  // Resolves once the server has confirmed the client id, so callers can send right after awaiting
  // it. Later events go to `hear`.
  async function register(clientId: string, hear: (event: string, heard: Heard) => void) {
    const socket = new WebSocket(`ws://${location.host}/socket.io/?EIO=4&transport=websocket`);
    const say = (event: string, payload: object) =>
      socket.send(`42/signaling,${JSON.stringify([event, payload])}`);
    await new Promise<void>((registered) => {
      // Speaks Socket.IO by hand: 0 opens and is answered with the token, 40 confirms the
      // namespace, 42 carries an event. A 2 is a ping; without the 3 in return the server would
      // drop the connection.
      socket.onmessage = ({ data }: MessageEvent<string>) => {
        if (data === '2') socket.send('3');
        if (data.startsWith('0')) socket.send(`40/signaling,${JSON.stringify({ token })}`);
        if (data.startsWith('40/signaling')) say('client:register', { clientId });
        if (!data.startsWith('42/signaling')) return;
        const [event, payload] = JSON.parse(data.slice(data.indexOf('[')));
        if (event === 'client:registered') registered();
        else hear(event, payload);
      };
    });
    return { say, close: () => socket.close() };
  }

  /** Asks a host for its picture. `pictureAt` is the time of day at which the first one showed. */
  async function view(viewerId: string, hostId: string) {
    const peer = new RTCPeerConnection();
    // Candidates that follow the answer need no list here: the peer connection runs these calls in
    // the order in which they were made.
    const line = await register(viewerId, (event, { sdp, candidate }) => {
      if (event === 'sdp:answer') void peer.setRemoteDescription({ type: 'answer', sdp });
      if (event === 'ice:candidate') void peer.addIceCandidate(candidate);
    });
    // Muted, because browsers hold back a video with sound that starts without a click.
    const video = Object.assign(document.createElement('video'), { muted: true, autoplay: true });
    video.style.width = '90px';
    document.body.append(video);
    // Asked for before any track arrives, so the first frame can't be missed. Date.now() can be
    // compared with the time from accept() even across pages, whereas performance.now() counts
    // from each page's own start.
    const pictureAt = new Promise<number>((resolve) => {
      video.requestVideoFrameCallback(() => resolve(Date.now()));
    });
    // The offer must have a place for video before setLocalDescription() makes it, or the host has
    // nothing to send its track into.
    peer.addTransceiver('video', { direction: 'recvonly' });
    const hid = peer.createDataChannel('hid');
    for (const label of ['audio', 'file', 'annot']) peer.createDataChannel(label);
    peer.ontrack = ({ track }) => {
      video.srcObject = new MediaStream([track]);
    };
    peer.onicecandidate = ({ candidate }) => {
      if (candidate) line.say('ice:candidate', { candidate, targetId: hostId });
    };
    await peer.setLocalDescription();
    line.say('connection:request', { clientId: hostId, sdp: peer.localDescription?.sdp });
    return {
      hid,
      pictureAt,
      // A running total since the video began, dropped frames included: a rate takes the
      // difference of two readings.
      framesShown: () => video.getVideoPlaybackQuality().totalVideoFrames,
      leave() {
        peer.close();
        line.close();
        video.remove();
      },
    };
  }

  /** Sends this stream to whoever asks and is accepted. */
  async function host(hostId: string, stream: MediaStream) {
    const peers = new Map<string, RTCPeerConnection>();
    // Holds the latest request until accept() takes it; a newer one replaces it.
    let waiting: (Heard & { ice: RTCIceCandidateInit[] }) | null = null;
    const line = await register(hostId, (event, heard) => {
      if (event === 'connection:request') waiting = { ...heard, ice: [] };
      if (event !== 'ice:candidate') return;
      // Candidates may come before anyone accepts. They are kept with the request then, and later
      // go straight to the viewer's connection.
      if (waiting?.viewerId === heard.fromId) waiting.ice.push(heard.candidate);
      else void peers.get(heard.fromId)?.addIceCandidate(heard.candidate);
    });
    return {
      isAsked: () => waiting !== null,
      /** Gives the time of day at which it began. */
      async accept(): Promise<number> {
        if (!waiting) throw new Error('Nobody has asked.');
        const { viewerId, sdp, ice } = waiting;
        const acceptedAt = Date.now();
        const peer = new RTCPeerConnection();
        // From here to the call of setRemoteDescription() nothing is awaited, so no candidate can
        // slip in between: it is either in `ice` already or finds its peer in the map, queued
        // behind the offer.
        waiting = null;
        peers.set(viewerId, peer);
        peer.onicecandidate = ({ candidate }) => {
          if (candidate) line.say('ice:candidate', { candidate, targetId: viewerId });
        };
        peer.ondatachannel = ({ channel }) => {
          // The viewer's leave() closes its channels, and the first to close here ends the whole
          // connection and forgets the viewer.
          channel.onclose = () => {
            peer.close();
            peers.delete(viewerId);
          };
        };
        await peer.setRemoteDescription({ type: 'offer', sdp });
        for (const track of stream.getTracks()) peer.addTrack(track, stream);
        await peer.setLocalDescription();
        // The field is called hostId, yet it carries the id of the viewer whom the answer is for.
        line.say('sdp:answer', { sdp: peer.localDescription?.sdp, hostId: viewerId });
        // Kept until now because a candidate is refused while there is no remote description.
        for (const candidate of ice) await peer.addIceCandidate(candidate);
        return acceptedAt;
      },
    };
  }

  return { view, host };
}
