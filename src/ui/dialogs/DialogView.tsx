// One dialog: its title, its message and its buttons.
import { useRef } from 'react';
import { ScrollView, StyleSheet, Text, View, type ViewInstance } from 'react-native';
import { ButtonPair, IN_PAIR } from '../ButtonPair';
import { PrimaryButton } from '../PrimaryButton';
import { textStartStyle } from '../rtl';
import { font, space, useColors } from '../theme';
import { DialogCard } from './DialogCard';
import { buttonsOf, type Dialog, type DialogButton, dismissButton } from './dialogs';

const VARIANT = { cancel: 'ghost', destructive: 'danger' } as const;

const cancels = ({ style }: DialogButton) => style === 'cancel';

type DialogViewProps = { dialog: Dialog; onAnswer: (button: DialogButton) => void };

export function DialogView({ dialog, onAnswer }: DialogViewProps) {
  const colors = useColors();
  const safeButton = useRef<ViewInstance>(null);
  const buttons = buttonsOf(dialog);
  const waysOut = buttons.filter(cancels);
  const actions = buttons.filter((button) => !cancels(button));
  const safe = waysOut[0] ?? actions[0];
  const isPair = buttons.length === 2;

  const dismiss = () => {
    const button = dismissButton(dialog);
    if (button) onAnswer(button);
  };

  const draw = (button: DialogButton) => (
    <PrimaryButton
      key={button.label}
      ref={button === safe ? safeButton : undefined}
      label={button.label}
      variant={button.style ? VARIANT[button.style] : 'primary'}
      onPress={() => onAnswer(button)}
      style={isPair && IN_PAIR}
    />
  );

  return (
    <DialogCard label={dialog.title} onDismiss={dismiss} safeButton={safeButton}>
      <View style={styles.texts}>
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
      </View>
      {isPair ? (
        <ButtonPair>{[...waysOut, ...actions].map(draw)}</ButtonPair>
      ) : (
        <View style={styles.buttons}>{[...actions, ...waysOut].map(draw)}</View>
      )}
    </DialogCard>
  );
}

const styles = StyleSheet.create({
  texts: { flexShrink: 1, gap: space.sm },
  title: { fontSize: font.title + 1, lineHeight: 25, fontWeight: '700' },
  message: { flexGrow: 0, flexShrink: 1 },
  messageText: { fontSize: font.body, lineHeight: 22 },
  buttons: { gap: space.sm },
});
