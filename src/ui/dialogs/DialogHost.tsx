// Draws the dialogs that the app's code asks for. Mounted once, at the root.
import { useRef, useSyncExternalStore } from 'react';
import { ScrollView, StyleSheet, Text, View, type ViewInstance } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Backdrop } from '../Backdrop';
import { ModalLayer } from '../ModalLayer';
import { PrimaryButton } from '../PrimaryButton';
import { textStartStyle } from '../rtl';
import { font, radius, shadow, space, useColors } from '../theme';
import {
  answerDialog,
  buttonsOf,
  currentDialog,
  type Dialog,
  type DialogButton,
  dismissButton,
  onDialogChange,
} from './dialogs';

const VARIANT = { cancel: 'ghost', destructive: 'danger' } as const;

/** Two short labels stand side by side, the action at the end; others one below the other. */
function arrange(buttons: readonly DialogButton[]): {
  sideBySide: boolean;
  buttons: readonly DialogButton[];
} {
  if (buttons.length === 2 && buttons.every(({ label }) => label.length <= 14)) {
    return { sideBySide: true, buttons };
  }
  const cancels = ({ style }: DialogButton) => style === 'cancel';
  return {
    sideBySide: false,
    buttons: [...buttons.filter((button) => !cancels(button)), ...buttons.filter(cancels)],
  };
}

export function DialogHost() {
  const dialog = useSyncExternalStore(onDialogChange, currentDialog);
  if (!dialog) return null;
  return (
    <DialogView
      key={dialog.id}
      dialog={dialog}
      onAnswer={(button) => answerDialog(dialog.id, button)}
    />
  );
}

type DialogViewProps = { dialog: Dialog; onAnswer: (button: DialogButton) => void };

function DialogView({ dialog, onAnswer }: DialogViewProps) {
  const colors = useColors();
  const insets = useSafeAreaInsets();
  const safeButton = useRef<ViewInstance>(null);
  const { sideBySide, buttons } = arrange(buttonsOf(dialog));
  const safe = buttons.find(({ style }) => style === 'cancel') ?? buttons[0];

  const dismiss = () => {
    const button = dismissButton(dialog);
    if (button) onAnswer(button);
  };

  return (
    <ModalLayer visible label={dialog.title} onRequestClose={dismiss} firstFocus={safeButton}>
      <Backdrop onPress={dismiss} />
      <View
        pointerEvents="box-none"
        style={[
          styles.frame,
          { paddingTop: insets.top + space.xl, paddingBottom: insets.bottom + space.xl },
        ]}
      >
        <View
          style={[
            styles.card,
            { backgroundColor: colors.cardElevated, borderColor: colors.border },
          ]}
        >
          <Text role="heading" style={[styles.title, textStartStyle(), { color: colors.text }]}>
            {dialog.title}
          </Text>
          {dialog.message ? (
            <ScrollView style={styles.message}>
              <Text style={[styles.messageText, textStartStyle(), { color: colors.subtext }]}>
                {dialog.message}
              </Text>
            </ScrollView>
          ) : null}
          <View style={[styles.buttons, sideBySide && styles.sideBySide]}>
            {buttons.map((button) => (
              <PrimaryButton
                key={button.label}
                ref={button === safe ? safeButton : undefined}
                label={button.label}
                variant={button.style ? VARIANT[button.style] : 'primary'}
                onPress={() => onAnswer(button)}
                style={sideBySide && styles.half}
              />
            ))}
          </View>
        </View>
      </View>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  frame: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.xl,
  },
  card: {
    width: '100%',
    maxWidth: 400,
    flexShrink: 1,
    padding: space.xl,
    borderRadius: radius.xl,
    borderWidth: StyleSheet.hairlineWidth,
    ...shadow(3),
  },
  title: { fontSize: font.title + 1, lineHeight: 25, fontWeight: '700' },
  message: { flexGrow: 0, flexShrink: 1, marginTop: space.sm },
  messageText: { fontSize: font.body, lineHeight: 22 },
  buttons: { gap: space.sm + 2, marginTop: space.xl },
  sideBySide: { flexDirection: 'row' },
  half: { flex: 1 },
});
