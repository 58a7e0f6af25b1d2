// Shows a live video stream; it fills its parent.
import { StyleSheet } from 'react-native';
import { RTCView } from 'react-native-webrtc';
import type { MediaStream } from '../webrtc/webrtc';

type StreamViewProps = { stream: MediaStream; fit: 'contain' | 'cover' };

export function StreamView({ stream, fit }: StreamViewProps) {
  return <RTCView style={StyleSheet.absoluteFill} streamURL={stream.toURL()} objectFit={fit} />;
}
