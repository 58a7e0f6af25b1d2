// The remote picture as a live stream, where the device sends one instead of single images.
import { useEffect, useState } from 'react';
import type { MediaStream } from '#/platform/webrtc/webrtc';
import type { WebRTCClient } from '#/webrtc/WebRTCClient';
import type { Viewport } from '../geometry/Viewport';

export function useVideoTrack(client: WebRTCClient | null, viewport: Viewport): MediaStream | null {
  const [stream, setStream] = useState<MediaStream | null>(null);
  useEffect(() => {
    client?.onRemoteVideoTrack(setStream);
    client?.onRemoteVideoTrackEnded(() => setStream(null));
    // A stream does not tell the size of the screen that it shows.
    client?.onScreenInfo((width, height) => viewport.setFrame(width, height));
  }, [client, viewport]);
  return client && stream;
}
