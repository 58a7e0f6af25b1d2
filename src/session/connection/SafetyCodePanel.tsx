// The safety code, for the viewer to read aloud: whoever sits at the remote device sees the same one,
// unless somebody stands between the two.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { SafetyDigits } from '#/ui/SafetyDigits';
import { font, space } from '#/ui/theme';
import { useHostFacts } from '../ground/HostFacts';
import { safetyCodeOffered } from '../ground/hostAnnouncements';
import { CardText, SessionCard } from '../ground/SessionCard';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { useConnection } from './ConnectionContext';

export function SafetyCodePanel() {
  const t = useTexts();
  const { panels } = useSession();
  const { safetyCode } = useConnection();
  const facts = useHostFacts();
  if (!panels.isOpen('safety') || !safetyCodeOffered(facts)) return null;
  const close = () => panels.toggle('safety', false);
  return (
    <SessionCard icon="shield-checkmark" title={t('security.title')} onClose={close}>
      <View style={styles.close}>
        <IconButton name="close" accessibilityLabel={t('security.dismiss')} onPress={close} />
      </View>
      {safetyCode ? (
        <>
          <View style={styles.code}>
            <SafetyDigits code={safetyCode} color={sessionColors.text} />
          </View>
          <CardText>{t('security.explain')}</CardText>
        </>
      ) : (
        <>
          <Text style={styles.unavailable}>{t('security.unavailable')}</Text>
          <CardText>{t('security.unavailableHint')}</CardText>
        </>
      )}
    </SessionCard>
  );
}

const styles = StyleSheet.create({
  close: { position: 'absolute', top: space.md, end: space.md },
  code: {
    alignItems: 'center',
    padding: space.lg,
    borderRadius: sessionRadius.panel,
    backgroundColor: sessionColors.raised,
  },
  unavailable: { color: sessionColors.text, fontSize: font.title, fontWeight: '600' },
});
