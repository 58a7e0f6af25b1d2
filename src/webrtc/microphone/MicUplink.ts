// The viewer's voice: a track on the line that the connection keeps free for it. Whatever was
// captured is stopped on every road that doesn't end with the track on the current line.
import { Epoch } from '#/common/Epoch';
import type { AudioCapture, TrackSender } from '#/platform/webrtc/peerTypes';

export class MicUplink {
  readonly #capture: () => Promise<AudioCapture>;
  readonly #switches = new Epoch();
  #micSender: TrackSender | null = null;
  #micStream: AudioCapture | null = null;

  constructor(capture: () => Promise<AudioCapture>) {
    this.#capture = capture;
  }

  /** Takes a new connection's line; null when it has none. The microphone is off on it. */
  attach(sender: TrackSender | null): void {
    this.stopMicStream();
    this.#micSender = sender;
  }

  stopMicStream(): void {
    this.#switches.end();
    if (this.#micStream) release(this.#micStream);
    this.#micStream = null;
  }

  /** Gives whether the microphone is now as asked. */
  async setEnabled(on: boolean): Promise<boolean> {
    const sender = this.#micSender;
    if (!on) {
      this.stopMicStream();
      await sender?.replaceTrack(null).catch((error: unknown) => {
        console.warn('[WebRTC] microphone track not removed:', error);
      });
      return true;
    }
    if (!sender) {
      console.warn('[WebRTC] setMicEnabled: aucun sender audio (transceiver absent)');
      return false;
    }
    return this.#micStream !== null || this.#start(sender);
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
        this.#micStream = captured;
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
