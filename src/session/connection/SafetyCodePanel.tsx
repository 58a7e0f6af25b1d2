// The safety code, for the viewer to read aloud: whoever sits at the remote device sees the same one,
// unless somebody stands between the two.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { font, space } from '#/ui/theme';
import { DialogCard, DialogText } from '../ground/DialogCard';
import { useHostFacts } from '../ground/HostFacts';
import { safetyCodeOffered } from '../ground/hostAnnouncements';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { useConnection } from './ConnectionContext';

const GROUPS_A_LINE = 3;

export function SafetyCodePanel() {
  const t = useTexts();
  const { panels } = useSession();
  const { safetyCode } = useConnection();
  const facts = useHostFacts();
  if (!panels.isOpen('safety') || !safetyCodeOffered(facts)) return null;
  const close = () => panels.toggle('safety', false);
  return (
    <DialogCard icon="shield-checkmark" title={t('security.title')} onClose={close}>
      <View style={styles.close}>
        <IconButton name="close" accessibilityLabel={t('security.dismiss')} onPress={close} />
      </View>
      {safetyCode ? (
        <>
          <Digits code={safetyCode} />
          <DialogText>{t('security.explain')}</DialogText>
        </>
      ) : (
        <>
          <Text style={styles.unavailable}>{t('security.unavailable')}</Text>
          <DialogText>{t('security.unavailableHint')}</DialogText>
        </>
      )}
    </DialogCard>
  );
}

/** Groups run from left to right in every language, as they do at the other end. */
function Digits({ code }: { code: string }) {
  const groups = code.split(' ');
  const lines = [groups.slice(0, GROUPS_A_LINE), groups.slice(GROUPS_A_LINE)].map(
    (line) => `\u2066${line.join('  ')}\u2069`,
  );
  // A screen reader would say one large number a group.
  const spoken = groups.map((group) => [...group].join(' ')).join(', ');
  return (
    <View style={styles.code}>
      <Text
        selectable
        aria-label={spoken}
        adjustsFontSizeToFit
        numberOfLines={2}
        style={styles.digits}
      >
        {lines.join('\n')}
      </Text>
    </View>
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
  digits: {
    color: sessionColors.text,
    fontSize: 27,
    lineHeight: 42,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    textAlign: 'center',
  },
  unavailable: { color: sessionColors.text, fontSize: font.title, fontWeight: '600' },
});
