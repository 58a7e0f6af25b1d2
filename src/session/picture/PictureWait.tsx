// Stands in for a picture that has still to come.
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { live } from '#/ui/live';
import { font, space } from '#/ui/theme';
import { useConnection } from '../connection/ConnectionContext';
import { videoPlaceholderSpinnerVisible } from '../connection/sessionSituation';
import { sessionColors } from '../ground/sessionTheme';

type PictureWaitProps = {
  /** It was there before. Only then is the wait a long one, and worth a word. */
  isLost?: boolean;
};

export function PictureWait({ isLost = false }: PictureWaitProps) {
  const t = useTexts();
  const { situation } = useConnection();
  if (!videoPlaceholderSpinnerVisible(situation)) return null;
  return (
    <View testID="waiting for the picture" style={[StyleSheet.absoluteFill, styles.waiting]}>
      <ActivityIndicator size="large" color={sessionColors.subtext} />
      {isLost && (
        <Text {...live('status')} style={styles.text}>
          {t('session.awaitingPicture')}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  waiting: { alignItems: 'center', justifyContent: 'center', gap: space.md },
  text: { color: sessionColors.text, fontSize: font.body, textAlign: 'center' },
});
