// The one picture of a sharing run. It is acquired once at a time, whoever needs it; a dead one is
// acquired anew for a viewer who comes, and for those who wait when the user returns to the app.
import {
  CAMERA_ENDS_IN_BACKGROUND,
  type CameraFacing,
  captureCamera,
  captureScreen,
  freeStream,
} from '#/platform/capture/media';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { isAppActive } from '#/platform/device/appState';
import { ZqrAudio } from '#/platform/sound/ZqrAudio';
import type { MediaStream, MediaStreamTrack } from '#/platform/webrtc/webrtc';
import { HostStartAbandoned, type RunContext } from '../engine/RunContext';
import { DEFAULT_CAMERA_FACING, type ShareMode } from '../ground/hostState';
import { CapturePause } from './CapturePause';
import { CaptureReauthRetryGate } from './CaptureReauthRetryGate';
import { CameraPermissionDeniedError, isScreenCaptureDenied } from './captureFailures';
import { startHostAudioWithRetry } from './hostAudio';

type SlotOwner = {
  /** A capture that had died was replaced by one of the same source. */
  onRenewed: () => void;
  /** The user doesn't allow the screen's capture again. */
  onRefused: () => void;
  /** The picture has died, is being asked for, or is there again. */
  onLiveChange: () => void;
};

export class CaptureSlot {
  mode: ShareMode;
  facing: CameraFacing = DEFAULT_CAMERA_FACING;
  readonly pause: CapturePause;
  readonly #run: RunContext;
  readonly #owner: SlotOwner;
  readonly #gate = new CaptureReauthRetryGate();
  #stream: MediaStream | null = null;
  #endedSeen = false;
  #hasHadStream = false;
  #inFlight: Promise<MediaStream> | null = null;

  constructor(run: RunContext, mode: ShareMode, owner: SlotOwner) {
    this.#run = run;
    this.mode = mode;
    this.#owner = owner;
    const { life } = run;
    this.pause = new CapturePause({
      life,
      hasCapture: () => this.#stream !== null,
      canPause: () => this.mode === 'screen' && this.#isTrackLive(),
      isCaptureDead: async () => !(await this.#isLive()),
      startAudio: async () => {
        if (this.mode === 'screen') await startHostAudioWithRetry(() => !this.#isTrackLive(), life);
      },
    });
  }

  get track(): MediaStreamTrack | undefined {
    return this.#stream?.getVideoTracks()[0];
  }

  /** Android has ended the capture of the screen. Only the user can have it begin again. */
  get isScreenLost(): boolean {
    return this.mode === 'screen' && this.#hasHadStream && !this.#isTrackLive();
  }

  /** Somebody waits for the picture, or may come unasked and find none. */
  get isWanted(): boolean {
    const { host } = this.#run;
    return host.hasCompany() || (this.isScreenLost && host.admitsUnasked());
  }

  get isUserElsewhere(): boolean {
    return this.#gate.isUserElsewhere;
  }

  get isBusy(): boolean {
    return this.#inFlight !== null;
  }

  /** A fresh capture of the source that is shared, or the one that is on its way. */
  acquireFreshCapture(): Promise<MediaStream> {
    return (
      this.#inFlight ??
      this.#fly(async () => {
        const { mode, facing } = this;
        const isRenewal = this.#hasHadStream;
        const isScreenRenewal = isRenewal && mode === 'screen';
        // Only the old capture's service keeps an app awake that isn't in front.
        if (isScreenRenewal) await this.#gate.untilSeen(this.#run.life);
        if (isRenewal && !this.isWanted) throw new Error('Nobody waits for the picture.');
        // Freed later, the old capture would take the service that films the new one with it.
        this.#drop();
        if (isRenewal) this.#owner.onLiveChange();
        const fresh = await this.#acquireCaptureStream(mode, facing).catch((error) => {
          if (isScreenRenewal && isScreenCaptureDenied(error)) {
            this.#gate.refused(error);
            this.#owner.onRefused();
          }
          throw error;
        });
        const stream = await this.#adopt(fresh, mode, facing);
        if (isRenewal) this.#owner.onRenewed();
        return stream;
      })
    );
  }

  /** Shares the other source. When `prepare` or the capture fails, the old one goes on. */
  switchTo(mode: ShareMode, prepare: () => Promise<void>): Promise<MediaStream> {
    return this.#fly(async () => {
      await prepare();
      const facing = DEFAULT_CAMERA_FACING;
      return this.#adopt(await this.#acquireCaptureStream(mode, facing), mode, facing);
    });
  }

  /** A running capture for a viewer who is being admitted. `onReauthorize` hears that Android asks. */
  async ensure(onReauthorize: (pending: boolean) => void): Promise<MediaStream> {
    if (this.#inFlight && !this.isScreenLost) {
      try {
        return await this.#inFlight;
      } catch (error) {
        // After a refused switch the old source still runs.
        if (!this.#isTrackLive()) throw error;
      }
    }
    if ((await this.#isLive()) && this.#stream) {
      const stream = this.#stream;
      await this.pause.setIdle(false);
      return stream;
    }
    const asksAgain = this.isScreenLost;
    if (asksAgain && !this.#inFlight) this.#gate.respectRefusal();
    if (asksAgain) onReauthorize(true);
    try {
      const stream = await this.acquireFreshCapture();
      console.log('[HOST] capture écran ré-acquise (reconnexion)');
      return stream;
    } finally {
      if (asksAgain) onReauthorize(false);
    }
  }

  onAppBackground(): void {
    this.#gate.onBackground();
  }

  onAppForeground(): void {
    if (!this.#gate.onForeground()) return;
    if (this.mode === 'camera' && CAMERA_ENDS_IN_BACKGROUND) this.#endedSeen = true;
    // For those who may come some day, Android's question isn't put at each unlocking of the phone.
    if (this.#run.host.hasCompany()) this.renewIfWanted();
  }

  /** The QR scanner has had the camera. */
  onCameraGivenBack(): void {
    if (this.mode !== 'camera') return;
    this.#endedSeen = true;
    this.renewIfWanted();
  }

  renewIfWanted(): void {
    if (this.#inFlight || this.#isTrackLive() || !this.isWanted) return;
    this.acquireFreshCapture().then(
      () => console.log('[HOST] capture ré-acquise + rebranchée sur les viewers (retour app)'),
      (error) => console.warn('[HOST] ré-acquisition capture (retour app) échouée:', error),
    );
  }

  /** No more picture or sound leaves the phone. */
  halt(): void {
    if (this.#stream) stopCaptureStream(this.#stream);
    void ZqrAudio.stopCapture();
  }

  /** Frees what `halt` stopped, once no peer holds it any more. */
  release(): void {
    this.#drop();
    void ScreenRecord.cancelResumeNotification();
  }

  #fly(acquisition: () => Promise<MediaStream>): Promise<MediaStream> {
    this.#inFlight = acquisition().finally(() => {
      this.#inFlight = null;
    });
    return this.#inFlight;
  }

  async #acquireCaptureStream(mode: ShareMode, facing: CameraFacing): Promise<MediaStream> {
    if (this.#run.life.aborted) throw new HostStartAbandoned();
    this.#gate.requestStarted(isAppActive());
    try {
      const stream = await (mode === 'screen' ? captureScreen() : captureCamera(facing));
      if (!stream) throw new CameraPermissionDeniedError();
      return stream;
    } finally {
      this.#gate.requestSettled();
    }
  }

  async #adopt(stream: MediaStream, mode: ShareMode, facing: CameraFacing): Promise<MediaStream> {
    const { host, life } = this.#run;
    if (life.aborted) {
      releaseCaptureStream(stream);
      throw new HostStartAbandoned();
    }
    const previous = this.#stream;
    this.#stream = stream;
    this.mode = mode;
    this.facing = facing;
    this.#endedSeen = false;
    this.#hasHadStream = true;
    this.track?.addEventListener('ended', () => this.#onEnded(stream));
    void ScreenRecord.cancelResumeNotification();

    await host.refreshVideoTrack(stream).catch((error) => {
      console.warn('[HOST] bascule de source : rebranchement partiel:', error);
    });
    if (previous) releaseCaptureStream(previous);
    if (life.aborted) throw new HostStartAbandoned();
    void this.pause.captureReplaced();
    this.#owner.onLiveChange();
    return stream;
  }

  #onEnded(stream: MediaStream): void {
    if (stream !== this.#stream || this.#endedSeen || this.#run.life.aborted) return;
    this.#endedSeen = true;
    console.log('[HOST] capture écran morte (track ended) — ré-acquisition au retour app');
    void ScreenRecord.showResumeNotification();
    this.#owner.onLiveChange();
  }

  #drop(): void {
    const stream = this.#stream;
    this.#stream = null;
    if (stream) releaseCaptureStream(stream);
  }

  #isTrackLive(): boolean {
    return !this.#endedSeen && this.track?.readyState === 'live';
  }

  /** The native half may know of the end before the track does. */
  async #isLive(): Promise<boolean> {
    const stream = this.#stream;
    const isAlive = this.mode === 'screen' ? await ScreenRecord.isHostCaptureAlive() : null;
    if (stream && isAlive === false) {
      // The track is what everybody else asks.
      stopCaptureStream(stream);
      this.#onEnded(stream);
    }
    return this.#isTrackLive();
  }
}

function stopCaptureStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

function releaseCaptureStream(stream: MediaStream): void {
  try {
    stopCaptureStream(stream);
    freeStream(stream);
  } catch (error) {
    console.warn('[HOST] libération de la capture impossible:', error);
  }
}
