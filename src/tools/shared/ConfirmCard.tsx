// The question before every change on the remote computer. It names what will be changed; a tap beside
// it, or the back button, says no.
import { type ReactNode, useRef } from 'react';
import { ScrollView, StyleSheet, View, type ViewInstance } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Backdrop } from '#/ui/Backdrop';
import { Icon, type IconName } from '#/ui/Icon';
import { ModalLayer } from '#/ui/ModalLayer';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, radius, shadow, space, useColors } from '#/ui/theme';
import { useTone } from '#/ui/tones';
import { Label } from './Label';

type ConfirmCardProps = {
  title: string;
  tone: 'accent' | 'warning' | 'error';
  icon?: IconName;
  cancel: string;
  onCancel: () => void;
  action: string;
  onAction: () => void;
  disabled?: boolean;
  children?: ReactNode;
};

/** White letters stand out on it, which they don't on the amber of texts. */
const DEEP_AMBER = '#b45309';

export function ConfirmCard({
  title,
  tone,
  icon = 'alert-circle-outline',
  cancel,
  onCancel,
  action,
  onAction,
  disabled = false,
  children,
}: ConfirmCardProps) {
  const colors = useColors();
  const { color } = useTone(tone);
  const insets = useSafeAreaInsets();
  const safeButton = useRef<ViewInstance>(null);
  const clear = { paddingTop: insets.top + space.lg, paddingBottom: insets.bottom + space.lg };
  return (
    <ModalLayer visible label={title} onRequestClose={onCancel} firstFocus={safeButton}>
      <Backdrop onPress={onCancel} />
      <View pointerEvents="box-none" style={[styles.frame, clear]}>
        <View
          style={[
            styles.card,
            { backgroundColor: colors.cardElevated, borderColor: colors.borderStrong },
          ]}
        >
          <ScrollView style={styles.question} contentContainerStyle={styles.spaced}>
            <View style={styles.heading}>
              <Icon name={icon} size={24} color={color} />
              <Label role="heading" style={styles.title}>
                {title}
              </Label>
            </View>
            {children}
          </ScrollView>
          <View style={styles.buttons}>
            <PrimaryButton
              ref={safeButton}
              label={cancel}
              variant="ghost"
              onPress={onCancel}
              style={styles.button}
            />
            <PrimaryButton
              label={action}
              variant={tone === 'error' ? 'danger' : 'primary'}
              disabled={disabled}
              onPress={onAction}
              style={[styles.button, tone === 'warning' && { backgroundColor: DEEP_AMBER }]}
            />
          </View>
        </View>
      </View>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: space.lg },
  card: {
    width: '100%',
    maxWidth: 440,
    flexShrink: 1,
    gap: space.lg,
    padding: space.xl,
    borderRadius: radius.xl,
    borderWidth: StyleSheet.hairlineWidth,
    ...shadow(3),
  },
  question: { flexGrow: 0, flexShrink: 1 },
  spaced: { gap: space.sm + 2 },
  heading: { flexDirection: 'row', gap: space.md },
  title: { flex: 1, fontSize: font.title, lineHeight: 24, fontWeight: '700' },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  button: { flexGrow: 1, flexBasis: 120 },
});
