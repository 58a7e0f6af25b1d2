// Where the WebRTC library's connection does not behave as the app expects of one, it is made to.
import type { MediaStreamTrack, RTCPeerConnection, RTCRtpSender } from 'react-native-webrtc';
import { CountedChannel } from './CountedChannel';
import type { DataChannel, DataChannelOptions, SessionDescription } from './peerTypes';

/** In bytes. WebRTC itself never takes more, whatever the other end does. */
const LONGEST_MESSAGE = 262_144;

/** What an end takes that doesn't say. */
const UNSTATED_LONGEST_MESSAGE = 65_536;

/** How many bytes the end that describes itself so takes in one message; 0 stands for any number. */
function longestMessageFor(sdp: string): number {
  const stated = /^a=max-message-size:(\d+)/m.exec(sdp)?.[1];
  const longest = stated === undefined ? UNSTATED_LONGEST_MESSAGE : Number(stated);
  return Math.min(longest || LONGEST_MESSAGE, LONGEST_MESSAGE);
}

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

  let longestMessage = UNSTATED_LONGEST_MESSAGE;
  const counted = (channel: DataChannel) => new CountedChannel(channel, () => longestMessage);

  // The first to hear of a channel, so all others are handed the counted one.
  connection.addEventListener('datachannel', (event) => {
    Object.assign(event, { channel: counted(event.channel) });
  });

  return Object.assign(connection, {
    createDataChannel: (label: string, options: DataChannelOptions) =>
      counted(createDataChannel(label, options)),
    createOffer: (options?: { iceRestart: boolean }) => whileOpen(() => createOffer(options)),
    setRemoteDescription: (description: SessionDescription) =>
      whileOpen(async () => {
        await setRemoteDescription(description);
        longestMessage = longestMessageFor(description.sdp);
      }),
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
