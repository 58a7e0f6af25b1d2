// The remote picture as a live stream, where the device sends one instead of single images.
import { useEffect, useState } from 'react';
import type { MediaStream } from '#/platform/webrtc/webrtc';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { together } from '#/webrtc/CallbackSlots';
import type { Viewport } from '../geometry/Viewport';
import { StreamSize, type StreamSource } from './StreamSize';

/**
 * The size is there even while the stream is null.
 */
type VideoTrack = { stream: MediaStream | null; size: StreamSize };

export function useVideoTrack(
  client: BorrowedClient | null,
  viewport: Viewport,
  source: StreamSource,
): VideoTrack {
  const [stream, setStream] = useState<MediaStream | null>(null);
  // Made once and kept across streams and clients, so the screen size and source it has learned
  // survive a change of either.
  const [size] = useState(() => new StreamSize(viewport));
  useEffect(() => {
    if (!client) return;
    // The combined result is the effect's cleanup, which ends the listening when the client
    // changes.
    return together(
      client.onRemoteVideoTrack.listen(setStream),
      client.onRemoteVideoTrackEnded.listen(() => setStream(null)),
      client.onScreenInfo.listen(size.takeScreen),
    );
  }, [client, size]);
  // Runs on mount too, and again for each new source, which may give the viewport another frame.
  useEffect(() => size.setSource(source), [size, source]);
  // The state may still hold the old stream when the client goes; without a client none is handed
  // out.
  return { stream: client && stream, size };
}
