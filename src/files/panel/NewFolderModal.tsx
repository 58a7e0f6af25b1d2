// Asks for the name of a new folder. It keeps to the top of the screen, clear of the soft keyboard.
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, type TextInputInstance, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTexts } from '#/i18n/i18n';
import { Backdrop } from '#/ui/Backdrop';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { ErrorLine } from '#/ui/ErrorLine';
import { Icon } from '#/ui/Icon';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { ModalLayer } from '#/ui/ModalLayer';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { textStartStyle } from '#/ui/rtl';
import { TextField } from '#/ui/TextField';
import { font, radius, shadow, space, useColors } from '#/ui/theme';
import { firstFreeFolderName, folderNameMessage, folderNameProblem } from './folderNames';

/** Android opens no keyboard for a window that is only just appearing. */
const FOCUS_AFTER_MS = 120;
const BELOW_TOP = 56;

type NewFolderModalProps = {
  existingNames: readonly string[];
  busy: boolean;
  /** What the host said of the name. */
  error: string | null;
  onEdit: () => void;
  onCreate: (name: string) => void;
  onCancel: () => void;
};

export function NewFolderModal(props: NewFolderModalProps) {
  const { existingNames, busy, error, onEdit, onCreate, onCancel } = props;
  const t = useTexts();
  const colors = useColors();
  const insets = useSafeAreaInsets();
  const field = useRef<TextInputInstance>(null);
  const [name, setName] = useState(() =>
    firstFreeFolderName(t('files.newFolderDefaultName'), existingNames),
  );
  useEffect(() => {
    const wait = setTimeout(() => field.current?.focus(), FOCUS_AFTER_MS);
    return () => clearTimeout(wait);
  }, []);

  const problem = folderNameProblem(name);
  const message = (problem && folderNameMessage(problem, t)) ?? error;
  const submit = () => {
    if (!busy && !problem) onCreate(name);
  };
  return (
    <ModalLayer visible label={t('files.newFolder')} onRequestClose={onCancel} firstFocus={field}>
      <KeyboardSafeView style={styles.fill}>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.frame, { paddingTop: insets.top + BELOW_TOP }]}
        >
          <Backdrop onPress={onCancel} />
          <View
            testID="files-new-folder-dialog"
            style={[
              styles.card,
              { backgroundColor: colors.cardElevated, borderColor: colors.border },
            ]}
          >
            <View style={styles.row}>
              <Icon name="folder-outline" size={24} color={colors.accent} />
              <Text role="heading" style={[styles.title, textStartStyle(), { color: colors.text }]}>
                {t('files.newFolder')}
              </Text>
            </View>
            <Text style={[styles.label, textStartStyle(), { color: colors.subtext }]}>
              {t('files.newFolderLabel')}
            </Text>
            <TextField
              ref={field}
              testID="files-new-folder-input"
              aria-label={t('files.newFolderLabel')}
              value={name}
              onChangeText={(typed) => {
                setName(typed);
                onEdit();
              }}
              onSubmitEditing={submit}
              selectTextOnFocus
              autoCorrect={false}
              returnKeyType="done"
              submitBehavior="submit"
              style={message !== null && { borderColor: colors.error }}
            />
            {message !== null && (
              <View testID="files-new-folder-error">
                <ErrorLine text={message} />
              </View>
            )}
            <ButtonPair>
              <PrimaryButton
                testID="files-new-folder-cancel"
                variant="ghost"
                label={t('files.newFolderCancel')}
                onPress={onCancel}
                style={IN_PAIR}
              />
              <PrimaryButton
                testID="files-new-folder-create"
                label={t('files.newFolderCreate')}
                disabled={problem !== null}
                loading={busy}
                onPress={submit}
                style={IN_PAIR}
              />
            </ButtonPair>
          </View>
        </ScrollView>
      </KeyboardSafeView>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  frame: { flexGrow: 1, alignItems: 'center', padding: space.lg },
  card: {
    width: '100%',
    maxWidth: 400,
    gap: space.md,
    padding: space.xl,
    borderRadius: radius.xl,
    borderWidth: StyleSheet.hairlineWidth,
    ...shadow(3),
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  title: { flex: 1, fontSize: font.title + 1, fontWeight: '700' },
  label: { marginBottom: -space.xs, fontSize: font.label },
});
