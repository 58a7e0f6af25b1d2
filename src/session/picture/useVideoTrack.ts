// The remote picture as a live stream, where the device sends one instead of single images.
import { useEffect, useState } from 'react';
import type { MediaStream } from '#/platform/webrtc/webrtc';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { together } from '#/webrtc/CallbackSlots';
import type { Viewport } from '../geometry/Viewport';

export function useVideoTrack(
  client: BorrowedClient | null,
  viewport: Viewport,
): MediaStream | null {
  const [stream, setStream] = useState<MediaStream | null>(null);
  useEffect(() => {
    if (!client) return;
    return together(
      client.onRemoteVideoTrack.listen(setStream),
      client.onRemoteVideoTrackEnded.listen(() => setStream(null)),
      // A stream does not tell the size of the screen that it shows.
      client.onScreenInfo.listen((width, height) => viewport.setFrame(width, height)),
    );
  }, [client, viewport]);
  return client && stream;
}
