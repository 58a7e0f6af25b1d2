// The viewer's voice: a track on the line that the connection keeps free for it. Whatever was
// captured is stopped on every road that doesn't end with the track on the current line.
import { Epoch } from '#/common/Epoch';
import type { AudioCapture, TrackSender } from '#/platform/webrtc/peerTypes';

export class MicUplink {
  readonly #capture: () => Promise<AudioCapture>;
  readonly #switches = new Epoch();
  #sender: TrackSender | null = null;
  #running: AudioCapture | null = null;

  constructor(capture: () => Promise<AudioCapture>) {
    this.#capture = capture;
  }

  /** Takes a new connection's line; null when it has none. The microphone is off on it. */
  attach(sender: TrackSender | null): void {
    this.stop();
    this.#sender = sender;
  }

  stop(): void {
    this.#switches.end();
    if (this.#running) release(this.#running);
    this.#running = null;
  }

  /** Gives whether the microphone is now as asked. */
  async setEnabled(on: boolean): Promise<boolean> {
    const sender = this.#sender;
    if (!on) {
      this.stop();
      await sender?.replaceTrack(null).catch((error: unknown) => {
        console.warn('[WebRTC] microphone track not removed:', error);
      });
      return true;
    }
    if (!sender) {
      console.warn('[WebRTC] setMicEnabled: aucun sender audio (transceiver absent)');
      return false;
    }
    return this.#running !== null || this.#start(sender);
  }

  async #start(sender: TrackSender): Promise<boolean> {
    const isCurrent = this.#switches.begin();
    let captured: AudioCapture | null = null;
    try {
      captured = await this.#capture();
      const [track] = captured.getAudioTracks();
      if (!track) throw new Error('the capture has no audio track');
      if (isCurrent()) await sender.replaceTrack(track);
      if (isCurrent()) {
        this.#running = captured;
        return true;
      }
    } catch (error) {
      console.warn('[WebRTC] microphone not started:', error);
    }
    if (captured) release(captured);
    return false;
  }
}

function release(capture: AudioCapture): void {
  for (const track of capture.getTracks()) {
    track.enabled = false;
    track.stop();
  }
}
