// The form in which one of the technician's own scripts is written. Its buttons stand above
// it, where the keyboard never hides them.
import { StyleSheet, View } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { TextField, type TextFieldProps } from '#/ui/TextField';
import { font, space } from '#/ui/theme';
import { MONOSPACE } from '../shared/Code';
import { Label } from '../shared/Label';
import { SmallButton } from '../shared/SmallButton';
import { type Draft, isComplete } from './useSnippets';

const SCRIPT_LINE = 18;

type SnippetEditorProps = {
  draft: Draft;
  /** Null leaves the editor without saving. */
  onChange: (draft: Draft | null) => void;
  onSave: () => void;
};

export function SnippetEditor({ draft, onChange, onSave }: SnippetEditorProps) {
  const t = useTexts();
  const bound = (field: 'name' | 'description' | 'script') => ({
    value: draft[field],
    onChangeText: (text: string) => onChange({ ...draft, [field]: text }),
  });
  return (
    <>
      <View style={styles.head}>
        <Label role="heading" kind="name" style={styles.title}>
          {t(draft.mode === 'add' ? 'scriptsLibrary.addSnippet' : 'scriptsLibrary.editSnippet')}
        </Label>
        <SmallButton
          label={t('scriptsLibrary.cancel')}
          tone="plain"
          onPress={() => onChange(null)}
        />
        <SmallButton
          label={t('scriptsLibrary.save')}
          icon="checkmark"
          disabled={!isComplete(draft)}
          onPress={onSave}
        />
      </View>
      <KeyboardSafeScrollView contentContainerStyle={styles.form}>
        <Field
          label="scriptsLibrary.nameLabel"
          example="scriptsLibrary.namePlaceholder"
          {...bound('name')}
        />
        <Field
          label="scriptsLibrary.descLabel"
          example="scriptsLibrary.descPlaceholder"
          {...bound('description')}
        />
        <Field
          label="scriptsLibrary.scriptLabel"
          example="scriptsLibrary.scriptPlaceholder"
          {...bound('script')}
          multiline
          autoCapitalize="none"
          autoCorrect={false}
          spellCheck={false}
          inputStyle={styles.script}
        />
      </KeyboardSafeScrollView>
    </>
  );
}

function Field({
  label,
  example,
  ...input
}: TextFieldProps & { label: TextKey; example: TextKey }) {
  const t = useTexts();
  return (
    <View style={styles.field}>
      <Label kind="detail">{t(label)}</Label>
      <TextField {...input} aria-label={t(label)} placeholder={t(example)} disableFullscreenUI />
    </View>
  );
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingVertical: space.xs,
  },
  title: { flex: 1 },
  form: { gap: space.md, paddingHorizontal: space.lg, paddingVertical: space.sm },
  field: { gap: space.xs },
  script: {
    ...MONOSPACE,
    height: 8 * SCRIPT_LINE + 2 * space.md,
    fontSize: font.label,
    lineHeight: SCRIPT_LINE,
    textAlignVertical: 'top',
  },
});
