// A dot that tells how good the link is; a press opens it to the figures.
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { font, space } from '#/ui/theme';
import type { QualityLevel, QualityStats } from '#/webrtc/quality/linkQuality';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { formatQuality, qualityPillStyle } from './linkQualityFigures';

type Sample = { level: QualityLevel; stats: QualityStats };
export type LinkQuality = Sample & { isOpen: boolean; toggle: () => void };

/** The last sample of the link that is up now. The pill stays open while its bar is away. */
export function useLinkQuality(): LinkQuality | null {
  const { client, status } = useSession();
  const [sample, setSample] = useState<Sample | null>(null);
  const [isOpen, setOpen] = useState(false);
  const isConnected = status === 'connected';

  useEffect(
    () => client?.onQuality.listen((level, stats) => setSample({ level, stats })),
    [client],
  );
  useEffect(() => {
    if (!isConnected) return;
    return () => setSample(null);
  }, [isConnected]);

  return isConnected && sample ? { ...sample, isOpen, toggle: () => setOpen(!isOpen) } : null;
}

export function QualityPill({ level, stats, isOpen, toggle }: LinkQuality) {
  const t = useTexts();
  const { dot, background } = qualityPillStyle(level);
  return (
    <Pressable
      role="button"
      aria-label={t('session.qualityA11y', { level })}
      aria-expanded={isOpen}
      hitSlop={10}
      onPress={toggle}
      style={[styles.pill, { backgroundColor: background }]}
    >
      <View style={[styles.dot, { backgroundColor: dot }]} />
      {isOpen && <Text style={styles.figures}>{formatQuality(stats)}</Text>}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    minWidth: 28,
    height: 24,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs + 2,
    paddingHorizontal: space.sm,
    borderRadius: sessionRadius.pill,
  },
  dot: { width: 9, height: 9, borderRadius: 5 },
  figures: {
    color: sessionColors.text,
    fontSize: font.caption,
    fontVariant: ['tabular-nums'],
    // Numbers and units keep their order in every language.
    writingDirection: 'ltr',
  },
});
