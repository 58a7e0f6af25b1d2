// A new account.
import { useRef } from 'react';
import { StyleSheet, type TextInputInstance, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { ErrorLine } from '#/ui/ErrorLine';
import { LinkButton } from '#/ui/LinkButton';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { TextField } from '#/ui/TextField';
import { space } from '#/ui/theme';
import { PasswordChecklist } from '../password/PasswordChecklist';
import { MOVES_ON, SENDS } from '../shared/enterKey';
import type { Draft } from './draft';
import { EmailField } from './EmailField';
import { PasswordField } from './PasswordField';
import { StepTitle } from './StepTitle';
import { TermsCheckBox } from './TermsCheckBox';
import type { Entry } from './useEntry';
import { useSignUp } from './useSignUp';

type SignUpFormProps = {
  entry: Entry;
  draft: Draft;
  onEdit: (change: Partial<Draft>) => void;
  onBack: () => void;
};

export function SignUpForm({ entry, draft, onEdit, onBack }: SignUpFormProps) {
  const t = useTexts();
  const { confirmation, setConfirmation, termsAccepted, setTermsAccepted, handleSignup } =
    useSignUp(entry, draft);
  const email = useRef<TextInputInstance>(null);
  const password = useRef<TextInputInstance>(null);
  const repeated = useRef<TextInputInstance>(null);
  const { busy } = entry;

  return (
    <View role="form" style={styles.form}>
      <StepTitle title={t('signup.createAccount')} />
      <TextField
        value={draft.firstName}
        onChangeText={(firstName) => onEdit({ firstName })}
        placeholder={t('signup.firstNamePlaceholder')}
        autoComplete="given-name"
        autoCapitalize="words"
        autoCorrect={false}
        editable={!busy}
        {...MOVES_ON}
        onSubmitEditing={() => email.current?.focus()}
      />
      <EmailField
        ref={email}
        value={draft.email}
        onChangeText={(typed) => onEdit({ email: typed })}
        autoComplete="email"
        editable={!busy}
        onSubmitEditing={() => password.current?.focus()}
      />
      <PasswordField
        ref={password}
        shown={draft.passwordShown}
        onReveal={(passwordShown) => onEdit({ passwordShown })}
        value={draft.password}
        onChangeText={(typed) => onEdit({ password: typed })}
        placeholder={t('signup.passwordPlaceholder')}
        autoComplete="new-password"
        editable={!busy}
        {...MOVES_ON}
        onSubmitEditing={() => repeated.current?.focus()}
      />
      <PasswordChecklist password={draft.password} />
      <PasswordField
        ref={repeated}
        shown={draft.passwordShown}
        value={confirmation}
        onChangeText={setConfirmation}
        placeholder={t('signup.confirmPlaceholder')}
        autoComplete="new-password"
        editable={!busy}
        {...SENDS}
        onSubmitEditing={handleSignup}
      />
      <ErrorLine text={entry.error} />
      <TermsCheckBox accepted={termsAccepted} disabled={busy} onChange={setTermsAccepted} />
      <PrimaryButton
        label={t('signup.submit')}
        icon="person-add-outline"
        disabled={!termsAccepted}
        loading={busy}
        onPress={handleSignup}
      />
      <LinkButton
        label={t('signup.haveAccount')}
        icon="arrow-back"
        disabled={busy}
        onPress={onBack}
      />
    </View>
  );
}

const styles = StyleSheet.create({ form: { gap: space.md } });
