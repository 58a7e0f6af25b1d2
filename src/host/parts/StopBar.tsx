// The way to end sharing. It lies below the scrolling page, so that it is never out of sight.
import { StyleSheet, View } from 'react-native';
import type { IconName } from '#/ui/Icon';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { CONTENT_WIDTH } from '#/ui/pageColumn';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { space, useColors } from '#/ui/theme';

type StopBarProps = { label: string; icon: IconName; onPress: () => void };

export function StopBar(button: StopBarProps) {
  const colors = useColors();
  // It may come where Start was, and Start where it was.
  useSecondTapShield(true);
  return (
    <View style={[styles.bar, { borderTopColor: colors.border }]}>
      <PrimaryButton {...button} variant="danger" style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    paddingHorizontal: space.lg,
    paddingVertical: space.md,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  button: { width: '100%', maxWidth: CONTENT_WIDTH, alignSelf: 'center' },
});
