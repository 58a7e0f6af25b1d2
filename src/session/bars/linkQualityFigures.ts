// The link's quality as the top bar tells it.
import type { QualityLevel, QualityStats } from '#/webrtc/quality/linkQuality';
import { sessionColors } from '../ground/sessionTheme';

/** The known figures of a sample, in one line. */
export function formatQuality({ rttMs, packetLossRatio, fps }: QualityStats): string {
  const figures = [
    rttMs !== undefined && `${Math.round(rttMs)}ms`,
    packetLossRatio !== undefined && `${(packetLossRatio * 100).toFixed(1)}%`,
    fps !== undefined && fps > 0 && `${Math.round(fps)}fps`,
  ];
  return figures.filter(Boolean).join(' · ') || '—';
}

export function qualityPillStyle(level: QualityLevel): { dot: string; background: string } {
  switch (level) {
    case 'green':
      return { dot: sessionColors.success, background: 'rgba(34,197,94,0.2)' };
    case 'yellow':
      return { dot: sessionColors.warning, background: 'rgba(251,191,36,0.2)' };
    case 'red':
      return { dot: '#f87171', background: sessionColors.dangerSoft };
    case 'unknown':
      return { dot: sessionColors.faint, background: sessionColors.raised };
  }
}
