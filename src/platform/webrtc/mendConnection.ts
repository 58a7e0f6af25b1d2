// Where the WebRTC library's connection does not behave as the app expects of one, it is made to.
import type { MediaStreamTrack, RTCPeerConnection, RTCRtpSender } from 'react-native-webrtc';
import { CountedChannel } from './CountedChannel';
import type { DataChannelOptions, SessionDescription } from './peerTypes';

export function mendConnection(connection: RTCPeerConnection) {
  const createDataChannel = connection.createDataChannel.bind(connection);
  const addTransceiver = connection.addTransceiver.bind(connection);
  const createOffer = connection.createOffer.bind(connection);
  const setRemoteDescription = connection.setRemoteDescription.bind(connection);

  // Asked of a connection that it has let go, the native half would end the app.
  const whileOpen = <Answer>(ask: () => Promise<Answer>) =>
    connection.signalingState === 'closed'
      ? Promise.reject(new Error('The connection is closed'))
      : ask();

  // The first to hear of a channel, so all others are handed the counted one.
  connection.addEventListener('datachannel', (event) => {
    Object.assign(event, { channel: new CountedChannel(event.channel) });
  });

  return Object.assign(connection, {
    createDataChannel: (label: string, options: DataChannelOptions) =>
      new CountedChannel(createDataChannel(label, options)),
    createOffer: (options?: { iceRestart: boolean }) => whileOpen(() => createOffer(options)),
    setRemoteDescription: (description: SessionDescription) =>
      whileOpen(() => setRemoteDescription(description)),
    addTransceiver(kind: 'audio' | 'video', { direction }: { direction: 'recvonly' | 'sendonly' }) {
      if (kind !== 'audio' || direction !== 'sendonly') return addTransceiver(kind, { direction });
      const { sender } = addTransceiver(kind, { direction, sendEncodings: [{ active: false }] });
      return { sender: voiceSender(sender) };
    },
  });
}

/**
 * A phone feeds its microphone into every audio line that is active, with a track on it or without;
 * a track can only mute it. So the line is active just while it has one.
 */
function voiceSender(sender: RTCRtpSender) {
  const setActive = async (active: boolean) => {
    const parameters = sender.getParameters();
    for (const encoding of parameters.encodings) encoding.active = active;
    await sender.setParameters(parameters);
    // A refusal shows only in what is read back.
    if (sender.getParameters().encodings[0]?.active !== active) {
      throw new Error('The audio line was not switched');
    }
  };
  return {
    async replaceTrack(track: MediaStreamTrack | null): Promise<void> {
      await sender.replaceTrack(track);
      // The library keeps a failure to itself.
      const isTaken = sender.track === track;
      await setActive(isTaken && track !== null);
      if (!isTaken) throw new Error('The audio line did not take the track');
    },
  };
}
