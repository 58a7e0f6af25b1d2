// Hears whether anything really comes through a viewer's microphone.
import wrtc from '@roamhq/wrtc';

const MEMORY_MS = 1000;
const REPORT_MS = 100;

/** Reports the loudest moment of the last second, from 0 to 1, for as long as the process lives. */
export function meterSound(track: MediaStreamTrack, report: (loudness: number) => void): void {
  const sink = new wrtc.nonstandard.RTCAudioSink(track);
  let peaks: { at: number; peak: number }[] = [];
  sink.ondata = ({ samples }: { samples: Int16Array }) => {
    const peak = samples.reduce((loudest, sample) => Math.max(loudest, Math.abs(sample)), 0);
    peaks.push({ at: Date.now(), peak: peak / 32_768 });
  };
  setInterval(() => {
    peaks = peaks.filter(({ at }) => Date.now() - at < MEMORY_MS);
    report(sink.stopped ? 0 : Math.max(0, ...peaks.map(({ peak }) => peak)));
  }, REPORT_MS);
}
