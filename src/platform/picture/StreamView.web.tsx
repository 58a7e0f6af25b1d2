// Shows a live video stream; it fills its parent.
import { useEffect, useRef } from 'react';
import type { MediaStream } from '../webrtc/webrtc';

type StreamViewProps = { stream: MediaStream; fit: 'contain' | 'cover' };

export function StreamView({ stream, fit }: StreamViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    if (video.current) video.current.srcObject = stream;
  }, [stream]);
  return (
    <video
      ref={video}
      // Sound has a channel of its own, and browsers only start by themselves what is silent.
      muted
      autoPlay
      playsInline
      style={{ position: 'absolute', width: '100%', height: '100%', objectFit: fit }}
    />
  );
}
