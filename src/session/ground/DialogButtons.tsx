// The way out of a question and the action that it asks about, side by side where both fit.
import { StyleSheet, View } from 'react-native';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space } from '#/ui/theme';

type DialogButtonsProps = {
  cancel: string;
  onCancel: () => void;
  action: string;
  onAction: () => void;
  disabled?: boolean;
};

export function DialogButtons({
  cancel,
  onCancel,
  action,
  onAction,
  disabled = false,
}: DialogButtonsProps) {
  return (
    <View style={styles.buttons}>
      <PrimaryButton label={cancel} variant="ghost" onPress={onCancel} style={styles.button} />
      <PrimaryButton label={action} disabled={disabled} onPress={onAction} style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm, marginTop: space.xs },
  button: { flexGrow: 1, flexBasis: 130 },
});
