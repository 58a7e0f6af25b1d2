// The picture on its way to one viewer: which track it is, and how much it may cost.
import { asNumber, asObject, asText } from '#/common/json';
import { TaskChain } from '#/common/TaskChain';
import type { VideoSenderOf } from '#/platform/webrtc/peerTypes';
import type { MediaStreamTrack } from '#/platform/webrtc/webrtc';
import type { QualitySample } from '../quality/qualityLadder';

export class VideoSender {
  readonly #sender: VideoSenderOf<MediaStreamTrack>;
  /** Parameters are taken back only as the sender last gave them, so changes must not overlap. */
  readonly #changes = new TaskChain();
  #limits: { bitrateKbps: number; fpsCap: number } | null = null;

  constructor(sender: VideoSenderOf<MediaStreamTrack>) {
    this.#sender = sender;
  }

  /** An `fpsCap` of 0 is no cap. Text stays legible at any cost: frames go before pixels do. */
  async setLimits(bitrateKbps: number, fpsCap: number): Promise<void> {
    if (bitrateKbps === this.#limits?.bitrateKbps && fpsCap === this.#limits.fpsCap) return;
    this.#limits = { bitrateKbps, fpsCap };
    try {
      await this.#changes.run(() => this.#write(Math.round(bitrateKbps * 1000), fpsCap));
    } catch (error) {
      console.warn('[MVMobileHost] tuneVideoSender échoué:', error);
    }
  }

  async replaceTrack(track: MediaStreamTrack | null): Promise<void> {
    try {
      await this.#sender.replaceTrack(track);
    } catch (error) {
      console.warn('[MVMobileHost] replaceVideoTrack échoué:', error);
    }
  }

  async #write(maxBitrate: number, fpsCap: number): Promise<void> {
    const parameters = this.#sender.getParameters();
    const encoding = parameters.encodings[0] ?? {};
    parameters.encodings[0] = encoding;
    encoding.maxBitrate = maxBitrate;
    encoding.maxFramerate = fpsCap > 0 ? fpsCap : undefined;
    parameters.degradationPreference = 'maintain-resolution';
    await this.#sender.setParameters(parameters);
    // A phone ignores what it refuses.
    const kept = this.#sender.getParameters().encodings[0];
    if (kept?.maxBitrate !== maxBitrate) throw new Error('The limits were not taken.');
  }
}

/** What a connection's statistics say of the video that it sends; null when it sends none. */
export function readVideoTxStats(report: {
  forEach(visit: (entry: unknown) => void): void;
}): QualitySample | null {
  const sample: QualitySample = {};
  let sendsVideo = false;
  report.forEach((value) => {
    const entry = asObject(value) ?? {};
    const seconds = asNumber(entry.currentRoundTripTime);
    if (entry.type === 'outbound-rtp' && entry.kind === 'video') {
      sendsVideo = true;
      sample.limited = asText(entry.qualityLimitationReason);
    } else if (entry.type === 'candidate-pair' && entry.nominated === true) {
      if (seconds !== undefined) sample.rttMs = Math.round(seconds * 1000);
    }
  });
  return sendsVideo ? sample : null;
}
