// How good the link is, from what the connection counts and how many frames the screen shows.
import { asBoolean, asNumber, asObject, asText } from '#/common/json';

export type QualityLevel = 'green' | 'yellow' | 'red' | 'unknown';

export type QualityStats = { rttMs?: number; packetLossRatio?: number; fps?: number };

export type StatsSource = {
  getStats(): Promise<{ forEach(visit: (entry: unknown) => void): void }>;
};

export function classifyQuality({ rttMs, packetLossRatio, fps }: QualityStats): QualityLevel {
  if (rttMs === undefined && packetLossRatio === undefined && fps === undefined) return 'unknown';
  const beyond = (rtt: number, loss: number, frames: number) =>
    (rttMs ?? 0) > rtt || (packetLossRatio ?? 0) > loss || (fps ?? frames) < frames;
  if (beyond(400, 0.08, 10)) return 'red';
  return beyond(150, 0.02, 20) ? 'yellow' : 'green';
}

/** The round trip of the pair in use, and the share of packets lost since the connection began. */
export async function readQualityStats(
  source: StatsSource | null | undefined,
): Promise<Pick<QualityStats, 'rttMs' | 'packetLossRatio'>> {
  const report = await source?.getStats().catch(() => null);
  let rttMs: number | undefined;
  let lost: number | undefined;
  let received: number | undefined;
  report?.forEach((value) => {
    const entry = asObject(value) ?? {};
    const type = asText(entry.type);
    if (type === 'candidate-pair') {
      const inUse =
        asBoolean(entry.nominated) || entry.state === 'succeeded' || entry.state === 'in-progress';
      const seconds = asNumber(entry.currentRoundTripTime);
      if (inUse && seconds !== undefined) rttMs = Math.round(seconds * 1000);
    } else if (type === 'inbound-rtp' || type === 'data-channel') {
      const entryLost = asNumber(entry.packetsLost);
      const entryReceived = asNumber(entry.packetsReceived);
      if (entryLost !== undefined) lost = (lost ?? 0) + entryLost;
      if (entryReceived !== undefined) received = (received ?? 0) + entryReceived;
    }
  });
  const expected = (lost ?? 0) + (received ?? 0);
  const counted = lost !== undefined && received !== undefined && expected > 0;
  return { rttMs, packetLossRatio: counted ? (lost ?? 0) / expected : undefined };
}
