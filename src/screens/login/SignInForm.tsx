// E-mail and password, and the other ways in.
import { useRef } from 'react';
import { StyleSheet, type TextInputInstance, View } from 'react-native';
import { useAuth } from '#/auth/AuthProvider';
import { useTexts } from '#/i18n/i18n';
import { CheckBox } from '#/ui/CheckBox';
import { ErrorLine } from '#/ui/ErrorLine';
import { LinkButton } from '#/ui/LinkButton';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space } from '#/ui/theme';
import { SENDS } from '../shared/enterKey';
import type { Draft } from './draft';
import { EmailField } from './EmailField';
import { PasswordField } from './PasswordField';
import type { Entry } from './useEntry';
import { type SentMail, useSignIn } from './useSignIn';

type SignInFormProps = {
  entry: Entry;
  draft: Draft;
  onEdit: (change: Partial<Draft>) => void;
  onSent: (mail: SentMail) => void;
  onSignUp: () => void;
  onConfigureClientStation: (() => void) | undefined;
};

export function SignInForm({
  entry,
  draft,
  onEdit,
  onSent,
  onSignUp,
  onConfigureClientStation,
}: SignInFormProps) {
  const t = useTexts();
  const { keepLoggedIn, setKeepLoggedIn } = useAuth();
  const { handleLogin, requestMail } = useSignIn(entry, draft, onSent);
  const password = useRef<TextInputInstance>(null);
  const { busy } = entry;

  return (
    <View role="form" style={styles.form}>
      <EmailField
        value={draft.email}
        onChangeText={(email) => onEdit({ email })}
        autoComplete="username"
        editable={!busy}
        onSubmitEditing={() => password.current?.focus()}
      />
      <View>
        <PasswordField
          ref={password}
          shown={draft.passwordShown}
          onReveal={(passwordShown) => onEdit({ passwordShown })}
          value={draft.password}
          onChangeText={(typed) => onEdit({ password: typed })}
          placeholder={t('login.passwordPlaceholder')}
          autoComplete="current-password"
          editable={!busy}
          {...SENDS}
          onSubmitEditing={handleLogin}
        />
        <LinkButton
          label={t('login.forgotPassword')}
          disabled={busy}
          onPress={() => requestMail('reset')}
          style={styles.forgot}
        />
      </View>
      <CheckBox
        label={t('login.keepLoggedIn')}
        checked={keepLoggedIn}
        disabled={busy}
        onChange={setKeepLoggedIn}
      />
      <ErrorLine text={entry.error} />
      <PrimaryButton
        label={t('login.submit')}
        icon="log-in-outline"
        loading={busy}
        onPress={handleLogin}
      />
      <View style={styles.others}>
        <LinkButton
          label={t('login.magicLink')}
          icon="sparkles-outline"
          disabled={busy}
          onPress={() => requestMail('link')}
        />
        <LinkButton
          label={t('signup.createAccount')}
          icon="person-add-outline"
          disabled={busy}
          onPress={onSignUp}
        />
        {onConfigureClientStation && (
          <LinkButton
            label={t('clientStation.configureButton')}
            icon="briefcase-outline"
            disabled={busy}
            onPress={onConfigureClientStation}
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: space.md },
  forgot: { alignSelf: 'flex-end', marginEnd: -space.sm, marginBottom: -space.sm },
  others: { marginTop: space.sm, gap: space.xs },
});
