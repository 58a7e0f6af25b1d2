// What one types into the terminal with: the keys that a phone's keyboard lacks, and a line of text.
import { type ReactNode, type RefObject, useEffect } from 'react';
import { ScrollView, StyleSheet, type TextInputInstance, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { LEFT_TO_RIGHT } from '#/ui/leftToRight';
import { TextField } from '#/ui/TextField';
import { font, space, useColors } from '#/ui/theme';
import { MONOSPACE } from '../shared/Code';
import { SmallButton } from '../shared/SmallButton';

const SPECIAL_KEYS = [
  ['Esc', '\x1b'],
  ['Tab', '\t'],
  ['↑', '\x1b[A'],
  ['↓', '\x1b[B'],
  ['←', '\x1b[D'],
  ['→', '\x1b[C'],
  ['^C', '\x03'],
  ['^L', '\x0c'],
  ['^D', '\x04'],
] as const;

/** Android raises no keyboard for a field whose window is still sliding in. */
const FOCUS_AFTER_MS = 350;

/** One above the other, or side by side in a wide window, which is a low one with its keyboard up. */
export function InputBars({ children }: { children: ReactNode }) {
  return (
    <View {...LEFT_TO_RIGHT}>
      <View style={styles.bars}>{children}</View>
    </View>
  );
}

type SpecialKeysProps = { disabled: boolean; onKey: (key: string) => void };

export function SpecialKeys({ disabled, onKey }: SpecialKeysProps) {
  return (
    <View style={styles.part}>
      <ScrollView
        horizontal
        keyboardShouldPersistTaps="always"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.keys}
      >
        {SPECIAL_KEYS.map(([label, key]) => (
          <SmallButton
            key={label}
            label={label}
            tone="plain"
            disabled={disabled}
            onPress={() => onKey(key)}
          />
        ))}
      </ScrollView>
    </View>
  );
}

type CommandLineProps = {
  field: RefObject<TextInputInstance | null>;
  line: string;
  editable: boolean;
  onChange: (line: string) => void;
  onSubmit: () => void;
  onBackspace: () => void;
};

export function CommandLine({
  field,
  line,
  editable,
  onChange,
  onSubmit,
  onBackspace,
}: CommandLineProps) {
  const t = useTexts();
  const colors = useColors();
  useEffect(() => {
    const focus = setTimeout(() => field.current?.focus(), FOCUS_AFTER_MS);
    return () => clearTimeout(focus);
  }, [field]);
  return (
    <View style={[styles.part, styles.line]}>
      <Icon name="caret-forward" size={14} color={colors.success} />
      <TextField
        ref={field}
        value={line}
        onChangeText={onChange}
        onSubmitEditing={onSubmit}
        onKeyPress={({ nativeEvent }) => void (nativeEvent.key === 'Backspace' && onBackspace())}
        editable={editable}
        placeholder={t('terminal.inputHint')}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="off"
        spellCheck={false}
        enterKeyHint="send"
        submitBehavior="submit"
        // A browser knows only this older name for it.
        blurOnSubmit={false}
        disableFullscreenUI
        style={styles.field}
        inputStyle={styles.input}
      />
      <IconButton
        name="return-down-back"
        accessibilityLabel={t('chat.send')}
        color={colors.accent}
        tinted
        disabled={!editable}
        onPress={onSubmit}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bars: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    rowGap: space.sm,
    paddingTop: space.sm,
  },
  part: { flexGrow: 1, flexShrink: 1, flexBasis: 250 },
  keys: { gap: space.xs + 2, paddingHorizontal: space.sm },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingHorizontal: space.sm },
  field: { flex: 1, minHeight: 44 },
  input: { ...MONOSPACE, fontSize: font.body - 1, paddingVertical: space.sm },
});
