// Says why a session failed or ended, until the viewer leaves.
import { StyleSheet, Text } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { live } from '#/ui/live';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, space } from '#/ui/theme';
import { useBackButton } from '#/ui/useBackButton';
import { useSession } from '../ground/SessionContext';
import { sessionColors } from '../ground/sessionTheme';
import { useConnection } from './ConnectionContext';
import { CoverPage } from './CoverPage';
import { sessionEndTitle } from './sessionEnd';
import { useEmailVerification } from './useEmailVerification';

export function EndOverlay() {
  const t = useTexts();
  const { quit } = useSession();
  const { errorKey, errorDetail } = useConnection();
  useBackButton(quit);
  return (
    <CoverPage
      isFinal
      sign={<Icon name="close" size={52} color={sessionColors.faint} />}
      title={t(sessionEndTitle(errorKey))}
      texts={[t(errorKey ?? 'session.failedFallback'), ...(errorDetail ? [errorDetail] : [])]}
    >
      {errorKey === 'errors.emailNotVerified' && <VerifyEmail />}
      <PrimaryButton label={t('session.backToDevices')} onPress={quit} style={styles.button} />
    </CoverPage>
  );
}

function VerifyEmail() {
  const t = useTexts();
  const { resent, resend, isRetrying, retry } = useEmailVerification();
  return (
    <>
      {resent === 'sent' && (
        <Text {...live('status')} style={styles.answer}>
          {t('errors.emailNotVerifiedResent')}
        </Text>
      )}
      {resent === 'error' && (
        <Text {...live('status')} style={[styles.answer, styles.failed]}>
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
  answer: { color: sessionColors.subtext, fontSize: font.body, textAlign: 'center' },
  failed: { color: sessionColors.dangerText },
  button: { width: '100%', maxWidth: 340, marginTop: space.xs },
});
