// Stands in for a picture that has still to come.
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useConnection } from '../connection/ConnectionContext';
import { videoPlaceholderSpinnerVisible } from '../connection/sessionSituation';
import { sessionColors } from '../ground/sessionTheme';

export function PictureWait() {
  const { situation } = useConnection();
  if (!videoPlaceholderSpinnerVisible(situation)) return null;
  return (
    <View testID="waiting for the picture" style={[StyleSheet.absoluteFill, styles.waiting]}>
      <ActivityIndicator size="large" color={sessionColors.subtext} />
    </View>
  );
}

const styles = StyleSheet.create({
  waiting: { alignItems: 'center', justifyContent: 'center' },
});
