// A phone's screen capture was not allowed again: the viewer may ask once more, or leave.
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, space } from '#/ui/theme';
import { useConnection } from '../core/ConnectionContext';
import { useSession } from '../SessionContext';
import { sessionColors } from '../sessionTheme';

export function CaptureNotValidated() {
  const t = useTexts();
  const { bars, quit } = useSession();
  const { retryCapture } = useConnection();
  return (
    <ScrollView
      role="alert"
      style={styles.cover}
      contentContainerStyle={[
        styles.content,
        { paddingTop: bars.top + space.lg, paddingBottom: bars.bottom + space.lg },
      ]}
    >
      <Text role="heading" style={styles.title}>
        {t('session.captureNotValidatedTitle')}
      </Text>
      <Text style={styles.body}>{t('session.captureNotValidatedBody')}</Text>
      <View style={styles.buttons}>
        <PrimaryButton
          label={t('common.cancel')}
          variant="ghost"
          onPress={quit}
          style={styles.button}
        />
        <PrimaryButton label={t('common.retry')} onPress={retryCapture} style={styles.button} />
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, backgroundColor: sessionColors.dim },
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.md,
    paddingHorizontal: space.xl,
  },
  title: {
    maxWidth: 440,
    color: sessionColors.text,
    fontSize: font.title,
    fontWeight: '700',
    textAlign: 'center',
  },
  body: {
    maxWidth: 440,
    color: sessionColors.subtext,
    fontSize: font.body,
    lineHeight: 22,
    textAlign: 'center',
  },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: space.sm },
  button: { minWidth: 140 },
});
