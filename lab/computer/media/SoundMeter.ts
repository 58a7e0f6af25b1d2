// Hears whether anything really comes through a viewer's microphone.
import wrtc from '@roamhq/wrtc';

const MEMORY_MS = 1000;

export class SoundMeter {
  readonly #sink: InstanceType<typeof wrtc.nonstandard.RTCAudioSink>;
  #peaks: { at: number; peak: number }[] = [];

  constructor(track: MediaStreamTrack) {
    this.#sink = new wrtc.nonstandard.RTCAudioSink(track);
    this.#sink.ondata = ({ samples }: { samples: Int16Array }) => {
      const peak = samples.reduce((loudest, sample) => Math.max(loudest, Math.abs(sample)), 0);
      const at = Date.now();
      this.#peaks = this.#peaks.filter((heard) => at - heard.at < MEMORY_MS);
      this.#peaks.push({ at, peak: peak / 32_768 });
    };
  }

  /** The loudest moment of the last second, from 0 to 1. */
  loudness(): number {
    const recent = this.#peaks.filter(({ at }) => Date.now() - at < MEMORY_MS);
    return Math.max(0, ...recent.map(({ peak }) => peak));
  }

  stop(): void {
    this.#sink.stop();
  }
}
