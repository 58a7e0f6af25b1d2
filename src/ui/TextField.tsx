// A line of input. Takes every property of a TextInput; `start` and `end` show inside it.
import { type ReactNode, type Ref, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputInstance,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import { latinDigits } from '#/common/latinDigits';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from './IconButton';
import { inputStartStyle } from './rtl';
import { font, radius, space, useColors } from './theme';

export type TextFieldProps = Omit<TextInputProps, 'style'> & {
  ref?: Ref<TextInputInstance>;
  start?: ReactNode;
  end?: ReactNode;
  style?: StyleProp<ViewStyle>;
  inputStyle?: TextInputProps['style'];
};

export function TextField({
  start,
  end,
  style,
  inputStyle,
  onFocus,
  onBlur,
  onChangeText,
  ...input
}: TextFieldProps) {
  const { placeholder, 'aria-label': label = placeholder } = input;
  const colors = useColors();
  const [focused, setFocused] = useState(false);
  const isNumeric =
    input.inputMode === 'numeric' ||
    input.keyboardType === 'number-pad' ||
    input.autoComplete === 'one-time-code';
  return (
    <View
      style={[
        styles.field,
        { backgroundColor: colors.inputBg, borderColor: focused ? colors.accent : colors.border },
        input.editable === false && styles.readOnly,
        style,
      ]}
    >
      {start && <View style={styles.start}>{start}</View>}
      <TextInput
        aria-label={placeholder}
        // TalkBack says the text or the placeholder in place of the label, and then the hint.
        accessibilityHint={
          (input.value || placeholder) && label !== placeholder ? label : undefined
        }
        placeholderTextColor={colors.placeholder}
        // Android lays the first one over the letters' ground as it is.
        selectionColor={`${colors.accent}4d`}
        cursorColor={colors.accent}
        selectionHandleColor={colors.accent}
        {...input}
        onChangeText={(text) => onChangeText?.(isNumeric ? latinDigits(text) : text)}
        onFocus={(event) => {
          setFocused(true);
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setFocused(false);
          onBlur?.(event);
        }}
        style={[styles.input, inputStartStyle(), { color: colors.text }, inputStyle]}
      />
      {end}
    </View>
  );
}

/** Shows or masks a password; belongs at the end of its field. */
export function RevealButton({ shown, onToggle }: { shown: boolean; onToggle: () => void }) {
  const t = useTexts();
  return (
    <IconButton
      name={shown ? 'eye-off-outline' : 'eye-outline'}
      accessibilityLabel={t(shown ? 'login.hidePassword' : 'login.showPassword')}
      onPress={onToggle}
    />
  );
}

const styles = StyleSheet.create({
  field: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: radius.md,
    borderWidth: 1,
    paddingEnd: space.xs,
  },
  start: { paddingStart: space.md },
  readOnly: { opacity: 0.6 },
  input: {
    flex: 1,
    minWidth: 0,
    paddingVertical: space.md,
    paddingStart: space.md,
    paddingEnd: space.sm,
    fontSize: font.body,
    // The border shows the focus.
    outlineWidth: 0,
  },
});
