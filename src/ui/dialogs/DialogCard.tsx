// The card in the middle of a dimmed screen on which a question is asked.
import type { ReactNode, RefObject } from 'react';
import { type StyleProp, StyleSheet, View, type ViewInstance, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Backdrop } from '../Backdrop';
import { ModalLayer } from '../ModalLayer';
import { radius, shadow, space, useColors } from '../theme';

type DialogCardProps = {
  visible?: boolean;
  /** Its name for screen readers. */
  label: string;
  /** The back button was pressed, or the screen beside the card. */
  onDismiss: () => void;
  /** For a question that must not be answered by a slip of the finger. */
  ignoresTapBeside?: boolean;
  /** The answer that does no harm; a keyboard's user meets it first. */
  safeButton: RefObject<ViewInstance | null>;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

export function DialogCard({
  visible = true,
  label,
  onDismiss,
  ignoresTapBeside = false,
  safeButton,
  style,
  children,
}: DialogCardProps) {
  const colors = useColors();
  const { top, bottom } = useSafeAreaInsets();
  const look = { backgroundColor: colors.cardElevated, borderColor: colors.border };
  return (
    <ModalLayer visible={visible} label={label} onRequestClose={onDismiss} firstFocus={safeButton}>
      {ignoresTapBeside ? <Backdrop /> : <Backdrop onPress={onDismiss} />}
      <View
        pointerEvents="box-none"
        style={[styles.frame, { paddingTop: top + space.lg, paddingBottom: bottom + space.lg }]}
      >
        <View style={[styles.card, look, style]}>{children}</View>
      </View>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: space.lg },
  card: {
    width: '100%',
    maxWidth: 400,
    flexShrink: 1,
    gap: space.xl,
    padding: space.xl,
    borderRadius: radius.xl,
    borderWidth: StyleSheet.hairlineWidth,
    ...shadow(3),
  },
});
