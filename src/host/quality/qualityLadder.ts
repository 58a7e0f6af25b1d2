// The ladders on which the video's bitrate and frame rate move, best tier first, and what moves them:
// quickly down, slowly up, and a rest after each step.
import type { ManualQuality } from '#/webrtc/channels/hidMessages';

const BITRATE_TIERS_KBPS = [12_000, 8000, 5000, 3000, 1500] as const;
/** 0 is no cap. */
const FPS_CAP_TIERS = [0, 20, 15, 12] as const;
export const LOWEST_BITRATE_TIER = BITRATE_TIERS_KBPS.length - 1;
export const LOWEST_FPS_TIER = FPS_CAP_TIERS.length - 1;

const RTT_BAD_MS = 300;
const RTT_GOOD_MS = 150;
const DOWN_AFTER_BAD_SAMPLES = 3;
const UP_AFTER_GOOD_SAMPLES = 6;
const COOLDOWN_AFTER_CHANGE = 2;

export type Tiers = { bitrateTierIndex: number; fpsTierIndex: number };

export const MANUAL_QUALITY_TIERS: Record<Exclude<ManualQuality, 'auto'>, Tiers> = {
  high: { bitrateTierIndex: 0, fpsTierIndex: 0 },
  medium: { bitrateTierIndex: 2, fpsTierIndex: 1 },
  low: { bitrateTierIndex: 4, fpsTierIndex: 3 },
};

/** `limited` is what the encoder says holds it back: "none", "cpu", "bandwidth" or "other". */
export type QualitySample = { limited?: string; rttMs?: number };
type SampleClass = 'bad' | 'good' | 'neutral';

export type QualityAdapterState = {
  tierIndex: number;
  badStreak: number;
  goodStreak: number;
  /** How many samples are still to be ignored. */
  cooldown: number;
};

export const INITIAL_ADAPTER_STATE: QualityAdapterState = {
  tierIndex: 0,
  badStreak: 0,
  goodStreak: 0,
  cooldown: 0,
};

const onLadder = (ladder: readonly number[], index: number) =>
  ladder[Math.min(ladder.length - 1, Math.max(0, index))] ?? 0;

export const bitrateForTier = (index: number): number => onLadder(BITRATE_TIERS_KBPS, index);
export const fpsCapForTier = (index: number): number => onLadder(FPS_CAP_TIERS, index);

export function classifyBitrateSample({ limited, rttMs = 0 }: QualitySample): SampleClass {
  if (limited === 'bandwidth' || rttMs > RTT_BAD_MS) return 'bad';
  return limited === 'none' && rttMs < RTT_GOOD_MS ? 'good' : 'neutral';
}

/** All viewers share the phone's processor, so one that is short of it speaks for all. */
export function worstFpsClass(samples: QualitySample[]): SampleClass {
  if (samples.length === 0) return 'neutral';
  return samples.some(({ limited }) => limited === 'cpu') ? 'bad' : 'good';
}

export function stepAdapter(
  { tierIndex, badStreak, goodStreak, cooldown }: QualityAdapterState,
  sample: SampleClass,
  lowestTier: number,
): QualityAdapterState {
  const calm = { ...INITIAL_ADAPTER_STATE, tierIndex };
  const moved = (by: number) => ({
    ...calm,
    tierIndex: tierIndex + by,
    cooldown: COOLDOWN_AFTER_CHANGE,
  });
  if (cooldown > 0) return { ...calm, cooldown: cooldown - 1 };
  switch (sample) {
    case 'neutral':
      return calm;
    case 'bad':
      return badStreak + 1 >= DOWN_AFTER_BAD_SAMPLES && tierIndex < lowestTier
        ? moved(1)
        : { ...calm, badStreak: badStreak + 1 };
    case 'good':
      return goodStreak + 1 >= UP_AFTER_GOOD_SAMPLES && tierIndex > 0
        ? moved(-1)
        : { ...calm, goodStreak: goodStreak + 1 };
  }
}
