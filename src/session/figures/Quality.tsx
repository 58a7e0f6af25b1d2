// The quality of the picture that comes: what the device applies, and the levels to choose by hand.
import { useEffect, useEffectEvent, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { chosen } from '#/ui/chosen';
import { font, space } from '#/ui/theme';
import type { ManualQuality, QualitySnapshot } from '#/webrtc/channels/hidMessages';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { Figure, FigureCard } from './FigureCard';
import { useReports } from './useReports';

const LEVELS: readonly ManualQuality[] = ['auto', 'high', 'medium', 'low'];

export function Quality() {
  const { client, panels, hidOpen } = useSession();
  const isOn = panels.isOpen('qualityHud');
  const [level, setLevel] = useState<ManualQuality>('auto');

  const askAgain = useEffectEvent(() => {
    if (level !== 'auto') client?.sendQualityManual(level);
  });
  useEffect(() => {
    if (hidOpen) askAgain();
  }, [hidOpen]);
  const [snapshot, hear] = useReports<QualitySnapshot>(isOn && hidOpen, (on) =>
    client?.sendQualityHudSubscribe(on),
  );
  const take = useEffectEvent((report: QualitySnapshot) => {
    hear(report);
    setLevel(report.manualLevel);
  });
  useEffect(() => client?.onQualitySnapshot.listen((report) => take(report)), [client]);

  if (!isOn) return null;
  const choose = (wanted: ManualQuality) => {
    setLevel(wanted);
    client?.sendQualityManual(wanted);
  };
  return (
    <View style={styles.column}>
      <QualityMenu level={level} onChoose={choose} />
      {snapshot && <QualityHudOverlay snapshot={snapshot} />}
    </View>
  );
}

type QualityMenuProps = { level: ManualQuality; onChoose: (level: ManualQuality) => void };

function QualityMenu({ level, onChoose }: QualityMenuProps) {
  const t = useTexts();
  return (
    <View role="group" aria-label={t('quality.hud.title')} style={styles.menu}>
      {LEVELS.map((each) => (
        <Pressable
          key={each}
          role="button"
          aria-label={t(`quality.manual.level.${each}`)}
          {...chosen(each === level)}
          onPress={() => onChoose(each)}
          style={[styles.level, each === level && styles.chosen]}
        >
          <Text style={[styles.levelText, each === level && { color: sessionColors.onAccent }]}>
            {t(`quality.manual.level.${each}`)}
          </Text>
        </Pressable>
      ))}
    </View>
  );
}

function QualityHudOverlay({ snapshot }: { snapshot: QualitySnapshot }) {
  const t = useTexts();
  const { bitrateKbps, fpsCap, manual } = snapshot;
  return (
    <FigureCard title={t('quality.hud.title')} note={manual && t('quality.hud.manualBadge')}>
      <Figure label={t('quality.hud.bitrate')} value={`${bitrateKbps} kbps`} />
      <Figure
        label={t('quality.hud.fps')}
        value={fpsCap > 0 ? String(fpsCap) : t('quality.hud.native')}
      />
    </FigureCard>
  );
}

const styles = StyleSheet.create({
  column: { alignItems: 'flex-start', gap: space.sm, pointerEvents: 'box-none' },
  // Two by two: neither a phone on its side nor one held upright has much room beside the figures.
  menu: {
    width: 176,
    flexDirection: 'row',
    flexWrap: 'wrap',
    padding: space.xs,
    borderRadius: sessionRadius.button,
    backgroundColor: sessionColors.bar,
  },
  level: {
    width: '50%',
    minHeight: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sessionRadius.button,
  },
  chosen: { backgroundColor: sessionColors.accent },
  levelText: {
    color: sessionColors.subtext,
    fontSize: font.label,
    fontWeight: '600',
    textAlign: 'center',
  },
});
