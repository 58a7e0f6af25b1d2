// Says why a session failed or ended, until the viewer leaves.
import { ScrollView, StyleSheet, Text } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, space } from '#/ui/theme';
import { useConnection } from '../core/ConnectionContext';
import { sessionEndTitle } from '../rules/sessionEnd';
import { useSession } from '../SessionContext';
import { sessionColors } from '../sessionTheme';
import { useEmailVerification } from './useEmailVerification';

export function EndOverlay() {
  const t = useTexts();
  const { bars, quit } = useSession();
  const { errorKey, errorDetail } = useConnection();
  return (
    <ScrollView
      role="alert"
      style={styles.cover}
      contentContainerStyle={[
        styles.content,
        { paddingTop: bars.top + space.lg, paddingBottom: bars.bottom + space.lg },
      ]}
    >
      <Icon name="close" size={52} color={sessionColors.faint} />
      <Text role="heading" style={styles.title}>
        {t(sessionEndTitle(errorKey))}
      </Text>
      <Text style={styles.message}>{t(errorKey ?? 'session.failedFallback')}</Text>
      {errorDetail && <Text style={styles.message}>{errorDetail}</Text>}
      {errorKey === 'errors.emailNotVerified' && <VerifyEmail />}
      <PrimaryButton label={t('session.backToDevices')} onPress={quit} style={styles.button} />
    </ScrollView>
  );
}

function VerifyEmail() {
  const t = useTexts();
  const { resent, resend, isRetrying, retry } = useEmailVerification();
  return (
    <>
      {resent === 'sent' && (
        <Text role="status" style={styles.message}>
          {t('errors.emailNotVerifiedResent')}
        </Text>
      )}
      {resent === 'error' && (
        <Text role="status" style={[styles.message, styles.failed]}>
          {t('errors.emailNotVerifiedResendError')}
        </Text>
      )}
      <PrimaryButton
        label={t('errors.emailNotVerifiedRetry')}
        disabled={isRetrying}
        onPress={() => void retry()}
        style={styles.button}
      />
      <PrimaryButton
        label={t('errors.emailNotVerifiedResend')}
        variant="ghost"
        disabled={resent === 'sending'}
        onPress={() => void resend()}
        style={styles.button}
      />
    </>
  );
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(4,8,16,0.95)' },
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.md,
    paddingHorizontal: space.xl,
  },
  title: {
    maxWidth: 480,
    color: sessionColors.text,
    fontSize: font.h2,
    fontWeight: '700',
    textAlign: 'center',
  },
  message: {
    maxWidth: 440,
    color: sessionColors.subtext,
    fontSize: font.body,
    lineHeight: 22,
    textAlign: 'center',
  },
  failed: { color: sessionColors.dangerText },
  button: { width: '100%', maxWidth: 340, marginTop: space.xs },
});
