// The figures of a transfer: sizes, speed and the time left. Units are decimal and keep their French
// letters in every language; only the number follows the language.
import type { TextKey } from '#/i18n/i18n';
import type { FileTransferProgress } from '../engine/progress';

export type RateSample = { at: number; bytes: number };
type EtaParts = { hours: number; minutes: number; seconds: number };
type EtaLabel = { key: TextKey; params: Record<string, string> };

const RATE_WINDOW_MS = 5000;
const UNITS = ['o', 'Ko', 'Mo', 'Go', 'To'];

/** Making a format costs far more than using it, and every row of a list needs one. */
const numberFormats = new Map<string, Intl.NumberFormat>();

const isPositive = (value: number | null): value is number =>
  value !== null && Number.isFinite(value) && value > 0;

/** A count that starts over, or a clock that goes back, begins a new measurement. */
export function pushRateSample(samples: readonly RateSample[], sample: RateSample): RateSample[] {
  const last = samples.at(-1);
  if (last && (sample.bytes < last.bytes || sample.at < last.at)) return [sample];
  return [...samples.filter(({ at }) => at >= sample.at - RATE_WINDOW_MS), sample];
}

export function bytesPerSecond(samples: readonly RateSample[]): number | null {
  const [first, last] = [samples[0], samples.at(-1)];
  if (!first || !last || last.at <= first.at || last.bytes < first.bytes) return null;
  return ((last.bytes - first.bytes) * 1000) / (last.at - first.at);
}

function formatDecimal(value: number, language: string): string {
  const rounded = Math.round(value * 10) / 10;
  try {
    const format =
      numberFormats.get(language) ?? new Intl.NumberFormat(language, { maximumFractionDigits: 1 });
    numberFormats.set(language, format);
    return format.format(rounded);
  } catch {
    return String(rounded);
  }
}

export function formatSize(bytes: number, language = 'en'): string {
  if (!(bytes > 0)) return '0 o';
  // Without the nudge the logarithm of an exact power of 1000 can fall just short.
  const power = Math.floor(Math.log(bytes) / Math.log(1000) + 1e-9);
  const exponent = Math.min(Math.max(power, 0), UNITS.length - 1);
  return `${formatDecimal(bytes / 1000 ** exponent, language)} ${UNITS[exponent]}`;
}

export function formatSpeed(speed: number | null, language: string): string | null {
  return isPositive(speed) ? `${formatSize(speed, language)}/s` : null;
}

/** Whole and rounded down, so that 100 means all; null while the size is unknown. */
export function percentOf({ bytesTransferred, totalBytes }: FileTransferProgress): number | null {
  if (!isPositive(totalBytes) || !Number.isFinite(bytesTransferred)) return null;
  return Math.min(Math.max(Math.floor((bytesTransferred * 100) / totalBytes), 0), 100);
}

export function remainingSeconds(done: number, total: number, speed: number | null): number | null {
  const left = total - done;
  return isPositive(speed) && isPositive(left) && done >= 0 ? left / speed : null;
}

/** Rounded up: to seconds under a minute, to whole minutes from there on. */
export function etaParts(seconds: number | null): EtaParts | null {
  if (!isPositive(seconds)) return null;
  const whole = Math.ceil(seconds);
  if (whole < 60) return { hours: 0, minutes: 0, seconds: whole };
  const minutes = Math.ceil(whole / 60);
  return { hours: Math.floor(minutes / 60), minutes: minutes % 60, seconds: 0 };
}

export function etaLabel(parts: EtaParts | null): EtaLabel | null {
  if (!parts) return null;
  const { hours, minutes, seconds } = parts;
  if (hours > 0) {
    return { key: 'files.etaHours', params: { h: `${hours}`, m: `${minutes}`.padStart(2, '0') } };
  }
  if (minutes > 0) return { key: 'files.etaMinutes', params: { m: `${minutes}` } };
  return { key: 'files.etaSeconds', params: { s: `${seconds}` } };
}

export function joinSpeedAndEta(speed: string | null, eta: string | null): string | null {
  return [speed, eta].filter(Boolean).join(' · ') || null;
}
