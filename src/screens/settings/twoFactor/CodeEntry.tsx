// Takes the code that the authenticator app shows now, or what stands in for it.
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Field } from '#/ui/Field';
import { LinkButton } from '#/ui/LinkButton';
import { type ButtonVariant, PrimaryButton } from '#/ui/PrimaryButton';
import { font } from '#/ui/theme';
import { SENDS } from '../../shared/enterKey';
import { VERBATIM } from '../../shared/Form';

const CODE_LENGTH = 6;

type CodeEntryProps = {
  action: string;
  variant?: ButtonVariant;
  /** Whoever has lost the authenticator has only a recovery code. */
  orRecoveryCode?: boolean;
  busy: boolean;
  /**
   * Gets the code without any white space, and not an empty one. Its length is not checked, so a
   * code of four digits gets through too.
   */
  onConfirm: (code: string) => void;
  onCancel: () => void;
};

export function CodeEntry({
  action,
  variant,
  orRecoveryCode = false,
  busy,
  onConfirm,
  onCancel,
}: CodeEntryProps) {
  const t = useTexts();
  // Nothing empties the field after a confirmation, so a refused code stays there to be corrected.
  const [code, setCode] = useState('');
  // An undefined end makes `slice` keep the whole text, as a recovery code may be longer than six
  // characters. Otherwise a pasted "123 4567" first loses its blank and is then cut to "123456".
  const longest = orRecoveryCode ? undefined : CODE_LENGTH;
  // Both the button and the enter key of the keyboard come here. The button is disabled while the
  // field is empty, but the key is not, so the check is needed.
  const confirm = () => {
    if (code) onConfirm(code);
  };
  return (
    <>
      <Field
        {...VERBATIM}
        {...SENDS}
        label={t('settings.twofa.codeLabel')}
        hint={orRecoveryCode ? t('login.twofa.codeHint') : undefined}
        placeholder="123456"
        inputMode={orRecoveryCode ? 'text' : 'numeric'}
        autoComplete="one-time-code"
        value={code}
        // A `maxLength` would cut a pasted "123 456" before its blank is gone.
        onChangeText={(text) => setCode(text.replace(/\s/g, '').slice(0, longest))}
        onSubmitEditing={confirm}
        inputStyle={styles.code}
      />
      <PrimaryButton
        variant={variant}
        label={action}
        loading={busy}
        disabled={!code}
        onPress={confirm}
      />
      <LinkButton label={t('settings.twofa.cancel')} disabled={busy} onPress={onCancel} />
    </>
  );
}

const styles = StyleSheet.create({
  code: { fontSize: font.h2, letterSpacing: 4, textAlign: 'center' },
});
