// Stands where a screen is still to be built: it names the screen and leads back.
import { StyleSheet, View } from 'react-native';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { useColors } from '#/ui/theme';

export function ComingScreen({ title, onBack }: { title: string; onBack?: () => void }) {
  const { bg } = useColors();
  return (
    <View style={[styles.screen, { backgroundColor: bg }]}>
      <ScreenHeader title={title} onBack={onBack} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
