// A card of the session over everything else: an icon, a title, and what it shows or takes.
import type { ReactNode, RefObject } from 'react';
import { StyleSheet, Text, type TextInputInstance, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Backdrop } from '#/ui/Backdrop';
import { Icon, type IconName } from '#/ui/Icon';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { ModalLayer } from '#/ui/ModalLayer';
import { textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { sessionColors, sessionRadius } from './sessionTheme';

type SessionCardProps = {
  icon: IconName;
  title: string;
  onClose: () => void;
  /** Where it takes text, from its first moment on. The card keeps to the top then, and the soft
   * keyboard finds room under it. */
  field?: RefObject<TextInputInstance | null>;
  children: ReactNode;
};

const KEYBOARD_SHARE = 0.6;

export function SessionCard({ icon, title, onClose, field, children }: SessionCardProps) {
  const insets = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const place = field
    ? { paddingTop: insets.top + 24, paddingBottom: height * KEYBOARD_SHARE }
    : { paddingTop: insets.top + 24, paddingBottom: insets.bottom + 24, ...styles.centred };
  return (
    <ModalLayer
      visible
      label={title}
      onRequestClose={onClose}
      {...(field && { firstFocus: field })}
    >
      <KeyboardSafeScrollView contentContainerStyle={[styles.frame, place]}>
        <Backdrop onPress={onClose} />
        <View style={styles.card}>
          <View style={styles.heading}>
            <Icon name={icon} size={24} color={sessionColors.accent} />
            <Text role="heading" style={[styles.title, textStartStyle()]}>
              {title}
            </Text>
          </View>
          {children}
        </View>
      </KeyboardSafeScrollView>
    </ModalLayer>
  );
}

export function CardText({ children }: { children: string }) {
  return <Text style={[styles.text, textStartStyle()]}>{children}</Text>;
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, alignItems: 'center', paddingHorizontal: space.lg },
  centred: { justifyContent: 'center' },
  card: {
    width: '100%',
    maxWidth: 400,
    gap: space.md,
    padding: space.xl,
    borderRadius: sessionRadius.sheet,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: sessionColors.border,
    backgroundColor: sessionColors.sheet,
  },
  heading: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  title: { flex: 1, color: sessionColors.text, fontSize: font.title + 1, fontWeight: '700' },
  text: { color: sessionColors.faint, fontSize: font.body, lineHeight: 22 },
});
