// Says that an e-mail is on its way. It reads the same whether or not the address has an account.
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Card } from '#/ui/Card';
import { Icon } from '#/ui/Icon';
import { LinkButton } from '#/ui/LinkButton';
import { live } from '#/ui/live';
import { radius, space, useColors } from '#/ui/theme';
import { StepTitle } from './StepTitle';
import type { SentMail } from './useSignIn';

const TEXTS = {
  link: { title: 'login.magicSentTitle', text: 'login.magicSentText' },
  reset: { title: 'login.resetSentTitle', text: 'login.resetSentText' },
} as const;

export function SentCard({ mail, onBack }: { mail: SentMail; onBack: () => void }) {
  const t = useTexts();
  const { success } = useColors();
  return (
    <Card style={styles.card}>
      <View {...live('alert')} style={styles.message}>
        <View style={[styles.badge, { backgroundColor: `${success}24` }]}>
          <Icon name="mail-open-outline" size={30} color={success} />
        </View>
        <StepTitle title={t(TEXTS[mail].title)} text={t(TEXTS[mail].text)} />
      </View>
      <LinkButton label={t('login.backToLogin')} icon="arrow-back" onPress={onBack} />
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.md },
  message: { alignItems: 'center', gap: space.lg, paddingTop: space.sm },
  badge: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
  },
});
