// The microphone, the cameras and the screen below the WebRTC library's JavaScript.
import { newTag, onNativeThread, sendEvent } from './bridge';

export class NativeTrack {
  readonly id = newTag('track');
  readonly kind: 'audio' | 'video';
  enabled = true;
  hasEnded = false;
  /** Until then the phone holds the source for the app, stopped or not. */
  isReleased = false;

  constructor(
    readonly source: 'microphone' | 'camera' | 'screen',
    public settings: object,
  ) {
    this.kind = source === 'microphone' ? 'audio' : 'video';
  }

  get isLive(): boolean {
    return this.enabled && !this.hasEnded && !this.isReleased;
  }

  /** The system ends the capture. */
  end(): void {
    this.hasEnded = true;
    sendEvent('mediaStreamTrackEnded', { trackId: this.id });
  }
}

const fresh = () => ({
  /** Every track that the app has captured, oldest first. */
  tracks: [] as NativeTrack[],
  /** The streams that the app has not released. */
  streams: new Set<string>(),
  /** The user's answer to the system's question whether the app may capture the screen. */
  screenConsent: async () => true,
  isAskingForScreen: false,
});

export const capture = fresh();
export const resetCapture = () => Object.assign(capture, fresh());

export function localTrack(id: string | null | undefined): NativeTrack | null {
  return capture.tracks.find((track) => track.id === id && !track.isReleased) ?? null;
}

function startStream(tracks: NativeTrack[]) {
  const streamId = newTag('stream');
  capture.streams.add(streamId);
  capture.tracks.push(...tracks);
  const described = tracks.map(({ id, kind, settings }) => {
    return { id, kind, settings, enabled: true, readyState: 'live', remote: false };
  });
  return { streamId, described };
}

export function setLocalTrackEnabled(id: string, enabled: boolean): void {
  const track = localTrack(id);
  if (!track) return;
  track.enabled = enabled;
  // A consent to capture the screen serves once.
  if (!enabled && track.source === 'screen') track.end();
}

export const captureCalls = {
  getUserMedia(
    { audio, video }: { audio?: object; video?: object },
    succeed: (streamId: string, tracks: object[]) => void,
  ) {
    onNativeThread(() => {
      const { streamId, described } = startStream([
        ...(audio ? [new NativeTrack('microphone', {})] : []),
        ...(video ? [new NativeTrack('camera', video)] : []),
      ]);
      succeed(streamId, described);
    });
  },

  async getDisplayMedia({ android }: { android?: { resolutionScale?: number } }) {
    if (capture.isAskingForScreen) throw new Error('Another operation is pending.');
    capture.isAskingForScreen = true;
    const agrees = await capture.screenConsent();
    capture.isAskingForScreen = false;
    // The refusal's name is in the message.
    if (!agrees) throw Object.assign(new Error('NotAllowedError'), { code: 'DOMException' });
    const scale = android?.resolutionScale ?? 1;
    const size = { width: Math.trunc(1080 * scale), height: Math.trunc(2400 * scale) };
    const { streamId, described } = startStream([new NativeTrack('screen', size)]);
    return { streamId, track: described[0] };
  },

  mediaStreamCreate: (id: string) => onNativeThread(() => capture.streams.add(id)),
  mediaStreamRelease: (id: string) => onNativeThread(() => capture.streams.delete(id)),
  mediaStreamAddTrack() {},
  mediaStreamRemoveTrack() {},
  mediaStreamTrackSetVolume() {},

  async mediaStreamTrackApplyConstraints(id: string, constraints: object) {
    const track = localTrack(id);
    if (track?.source !== 'camera')
      throw new Error('This track does not support applyConstraints.');
    track.settings = constraints;
    return constraints;
  },

  mediaStreamTrackRelease(id: string) {
    onNativeThread(() => {
      const track = localTrack(id);
      if (!track) return;
      track.isReleased = true;
      if (track.source !== 'screen') return;
      // One service films for all captures of the screen, and goes with any of them.
      for (const other of capture.tracks)
        if (other.source === 'screen' && other.isLive) other.end();
    });
  },
};
