// Where the session stands, in one line, with the small signs of what goes on.
import { useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { live } from '#/ui/live';
import { textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { useConnection } from '../connection/ConnectionContext';
import { isPictureCovered } from '../connection/ConnectionOverlays';
import { type SessionErrorKey, sessionEndKind } from '../connection/sessionEnd';
import type { SessionSituation } from '../connection/sessionSituation';
import { useStatusText } from '../connection/useStatusText';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { type LinkQuality, QualityPill } from './QualityPill';

function dotColor(situation: SessionSituation, errorKey: SessionErrorKey | null): string {
  switch (situation) {
    case 'connected':
      return sessionColors.success;
    case 'failed':
      return sessionEndKind(errorKey) === 'ended' ? sessionColors.faint : sessionColors.danger;
    case 'reconnecting':
      return '#f59e0b';
    default:
      return '#facc15';
  }
}

type TopBarProps = { quality: LinkQuality | null; isRecording: boolean; clipReceived: boolean };

export function TopBar({ quality, isRecording, clipReceived }: TopBarProps) {
  const t = useTexts();
  const { errorKey, situation } = useConnection();
  const statusText = useStatusText();
  const { pointerCover } = useSession().viewport;
  const isInTheWay = useSyncExternalStore(pointerCover.subscribe, pointerCover.get) === 'head';
  return (
    <View style={[styles.bar, isInTheWay && styles.clear]}>
      <View style={[styles.dot, { backgroundColor: dotColor(situation, errorKey) }]} />
      <Text
        // What covers the picture says the same.
        {...(!isPictureCovered(situation) && live('status'))}
        numberOfLines={1}
        style={[styles.status, textStartStyle()]}
      >
        {statusText}
      </Text>
      {clipReceived && <Text style={styles.sign}>{t('session.clipReceived')}</Text>}
      {isRecording && (
        <View style={styles.recording}>
          <View style={[styles.dot, { backgroundColor: '#ef4444' }]} />
          <Text style={styles.sign}>{t('session.recording')}</Text>
        </View>
      )}
      {quality && quality.level !== 'unknown' && <QualityPill {...quality} />}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    maxWidth: '100%',
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.md,
    borderRadius: sessionRadius.pill,
    backgroundColor: sessionColors.bar,
  },
  clear: { backgroundColor: sessionColors.clearBar },
  dot: { width: 8, height: 8, borderRadius: 4 },
  status: {
    flexShrink: 1,
    minWidth: 0,
    color: sessionColors.text,
    fontSize: font.label,
    fontWeight: '600',
  },
  recording: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  sign: { color: sessionColors.subtext, fontSize: font.caption, fontWeight: '600' },
});
