// Shows a live video stream on its parent.
import { useEffect, useEffectEvent, useRef } from 'react';
import type { PictureSize, StreamViewProps } from './streamTypes';

export function StreamView({ stream, fit, onSize, onShown }: StreamViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    if (video.current) video.current.srcObject = stream;
  }, [stream]);
  const look = useEffectEvent(({ videoWidth: w, videoHeight: h }: HTMLVideoElement) => {
    if (w > 0) onSize({ w, h });
    onShown(w > 0);
  });
  useEffect(() => {
    const { current: element } = video;
    if (!element) return;
    const tell = () => look(element);
    tell();
    element.addEventListener('resize', tell);
    return () => element.removeEventListener('resize', tell);
  }, []);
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

/** How a phone's camera shows, for which Android needs to know the phone's screen. */
export function cameraSize(video: PictureSize, _screen: PictureSize | null): PictureSize {
  return video;
}
