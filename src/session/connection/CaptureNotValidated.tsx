// A phone's screen capture was not allowed again: the viewer may ask once more, or leave.
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space } from '#/ui/theme';
import { useSession } from '../ground/SessionContext';
import { useConnection } from './ConnectionContext';
import { CoverPage } from './CoverPage';

export function CaptureNotValidated() {
  const t = useTexts();
  const { quit } = useSession();
  const { retryCapture } = useConnection();
  return (
    <CoverPage
      title={t('session.captureNotValidatedTitle')}
      texts={[t('session.captureNotValidatedBody')]}
    >
      <View style={styles.buttons}>
        <PrimaryButton
          label={t('common.cancel')}
          variant="ghost"
          onPress={quit}
          style={styles.button}
        />
        <PrimaryButton label={t('common.retry')} onPress={retryCapture} style={styles.button} />
      </View>
    </CoverPage>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: space.sm },
  button: { minWidth: 140 },
});
