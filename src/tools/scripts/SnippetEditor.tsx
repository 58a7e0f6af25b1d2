// The form in which one of the technician's own scripts is written. Its buttons stand above
// it, where the keyboard never hides them.
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Field } from '#/ui/Field';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { font, space } from '#/ui/theme';
import { MONOSPACE } from '../shared/Code';
import { Label } from '../shared/Label';
import { SmallButton } from '../shared/SmallButton';
import { type Draft, isComplete } from './useSnippets';

/**
 * Both the line height and the height of the script box derive from this: eight lines make 144,
 * plus twice `space.md`. Changing only one of them would cut a line in half.
 */
const SCRIPT_LINE = 18;

/**
 * The editor keeps no state. The draft belongs to the caller: each change goes out through
 * `onChange` and comes back as a new `draft`.
 */
type SnippetEditorProps = {
  draft: Draft;
  /** Null leaves the editor without saving. */
  onChange: (draft: Draft | null) => void;
  /**
   * Takes no argument because the caller already holds the draft. The button that calls it is
   * disabled until `isComplete` accepts the draft; a script of blanks alone doesn't pass.
   */
  onSave: () => void;
};

export function SnippetEditor({ draft, onChange, onSave }: SnippetEditorProps) {
  const t = useTexts();
  // Gives a field its value and its way back into the draft. Without `disableFullscreenUI`,
  // Android may cover the app with its own full-screen text input when there is little room, as in
  // landscape.
  const bound = (field: 'name' | 'description' | 'script') => ({
    value: draft[field],
    disableFullscreenUI: true,
    // Copies the whole draft, so typing a name leaves the script, the description and `mode` as
    // they were.
    onChangeText: (text: string) => onChange({ ...draft, [field]: text }),
  });
  // `mode` changes only the heading here; adding and editing share the same fields and buttons.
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
          label={t('scriptsLibrary.nameLabel')}
          placeholder={t('scriptsLibrary.namePlaceholder')}
          {...bound('name')}
        />
        <Field
          label={t('scriptsLibrary.descLabel')}
          placeholder={t('scriptsLibrary.descPlaceholder')}
          {...bound('description')}
        />
        <Field
          label={t('scriptsLibrary.scriptLabel')}
          placeholder={t('scriptsLibrary.scriptPlaceholder')}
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
  script: {
    ...MONOSPACE,
    height: 8 * SCRIPT_LINE + 2 * space.md,
    fontSize: font.label,
    lineHeight: SCRIPT_LINE,
    textAlignVertical: 'top',
  },
});
