// The line in which the problem is described.
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { enterSends } from '#/ui/enterSends';
import { growsFromOneLine } from '#/ui/growsFromOneLine';
import { Icon } from '#/ui/Icon';
import { TextField } from '#/ui/TextField';
import { radius, space, useColors } from '#/ui/theme';

const MAX_LENGTH = 2000;

type ComposerProps = {
  text: string;
  onChange: (text: string) => void;
  editable: boolean;
  running: boolean;
  canSend: boolean;
  onSend: () => void;
};

export function Composer({ text, onChange, editable, running, canSend, onSend }: ComposerProps) {
  const t = useTexts();
  const colors = useColors();
  return (
    <View style={[styles.line, { borderTopColor: colors.borderStrong }]}>
      <TextField
        value={text}
        onChangeText={onChange}
        {...enterSends(() => canSend && onSend())}
        editable={editable}
        placeholder={t('ai.placeholder')}
        maxLength={MAX_LENGTH}
        {...growsFromOneLine}
        disableFullscreenUI
        style={styles.field}
        inputStyle={styles.input}
      />
      <Pressable
        role="button"
        aria-label={t('ai.diagnose')}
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
