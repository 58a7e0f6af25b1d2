// A container with a border, raised or flat.
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { radius, shadow, space, useColors } from './theme';

type CardProps = {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  padded?: boolean;
  elevated?: boolean;
};

export function Card({ children, style, padded = true, elevated = true }: CardProps) {
  const colors = useColors();
  const look = elevated
    ? [{ backgroundColor: colors.cardElevated }, shadow(1)]
    : { backgroundColor: colors.cardBg };
  return (
    <View
      style={[styles.card, { borderColor: colors.border }, padded && styles.padded, look, style]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: radius.lg, borderWidth: StyleSheet.hairlineWidth },
  padded: { padding: space.lg },
});
