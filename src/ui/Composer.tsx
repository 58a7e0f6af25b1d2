// The line in which a message is written, with the button that sends it.
import type { Ref } from 'react';
import {
  ActivityIndicator,
  Pressable,
  StyleSheet,
  type TextInputInstance,
  View,
} from 'react-native';
import { enterSends } from './enterSends';
import { growsFromOneLine } from './growsFromOneLine';
import { Icon } from './Icon';
import { TextField } from './TextField';
import { radius, space, useColors } from './theme';

type ComposerProps = {
  placeholder: string;
  sendLabel: string;
  maxLength: number;
  text: string;
  onChange: (text: string) => void;
  editable: boolean;
  running?: boolean;
  canSend: boolean;
  onSend: () => void;
  field?: Ref<TextInputInstance>;
  autoFocus?: boolean;
  onFocus?: () => void;
  /** A physical keyboard is attached, whose Enter sends. */
  hasKeyboard?: boolean;
};

export function Composer({
  placeholder,
  sendLabel,
  maxLength,
  text,
  onChange,
  editable,
  running,
  canSend,
  onSend,
  field,
  hasKeyboard = false,
  ...focus
}: ComposerProps) {
  const colors = useColors();
  return (
    <View style={[styles.line, { borderTopColor: colors.borderStrong }]}>
      <TextField
        ref={field}
        {...focus}
        value={text}
        onChangeText={onChange}
        {...enterSends(() => canSend && onSend(), hasKeyboard)}
        editable={editable}
        placeholder={placeholder}
        maxLength={maxLength}
        {...growsFromOneLine}
        disableFullscreenUI
        style={styles.field}
        inputStyle={styles.input}
      />
      <Pressable
        role="button"
        aria-label={sendLabel}
        disabled={!canSend}
        onPress={onSend}
        style={({ pressed }) => [
          styles.send,
          { backgroundColor: colors.accent },
          (pressed || !canSend) && styles.faded,
        ]}
      >
        {running ? (
          <ActivityIndicator color={colors.onAccent} />
        ) : (
          <Icon name="send" size={18} color={colors.onAccent} />
        )}
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: space.sm,
    paddingHorizontal: space.md,
    paddingTop: space.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  field: { flex: 1, minHeight: 44 },
  input: { maxHeight: 96, paddingVertical: 11, lineHeight: 20 },
  send: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
  },
  faded: { opacity: 0.45 },
});
