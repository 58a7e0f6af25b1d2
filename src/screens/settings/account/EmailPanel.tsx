// Changes the account's address. The service does it once the link sent to the new one is opened.
import { useRef, useState } from 'react';
import type { TextInputInstance } from 'react-native';
import { apiRequestEmailChange } from '#/api/account';
import { currentLanguage, type TextKey, useTexts } from '#/i18n/i18n';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { Field } from '#/ui/Field';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { Row } from '#/ui/Row';
import { isEmailAddress } from '../../login/signUpRules';
import { MOVES_ON, SENDS } from '../../shared/enterKey';
import { FormCard, MASKED, OutcomeLine, VERBATIM } from '../../shared/Form';
import { RowCard } from '../../shared/Section';
import { useRequest } from '../../shared/useRequest';

/**
 * Each code is also the last part of a translation key under `settings.email.errors`, so a code
 * added here needs a text of the same name.
 */
const REFUSALS = [
  'WRONG_PASSWORD',
  'EMAIL_TAKEN',
  'RATE_LIMITED',
  'NO_PASSWORD_SET',
  'SAME_EMAIL',
] as const;

/**
 * Looks for the error's message among the known codes. 'EMAIL_TAKEN' gives
 * `settings.email.errors.EMAIL_TAKEN`; another message, or a thrown value that is no Error, ends
 * in `UNKNOWN`.
 */
function refusalText(error: unknown): TextKey {
  const code = REFUSALS.find((known) => error instanceof Error && error.message === known);
  return `settings.email.errors.${code ?? 'UNKNOWN'}`;
}

/** `email` is empty while the account's address is not known. */
export function EmailPanel({ email, hasPassword }: { email: string; hasPassword: boolean }) {
  const t = useTexts();
  const { busy, outcome, tell, run } = useRequest();
  const [view, setView] = useState<'row' | 'form' | 'linkSent'>('row');
  const [typed, setTyped] = useState('');
  const [password, setPassword] = useState('');
  const passwordField = useRef<TextInputInstance>(null);
  const label = t('settings.email.label');

  // This return must stay below the hooks, which React needs in the same order at each render.
  // Without a password the form is never shown, even if it was open, because the request has to
  // carry one.
  if (!hasPassword || view !== 'form') {
    const state = view === 'linkSent' ? t('settings.email.linkSent') : email;
    return (
      <RowCard>
        <Row
          first
          icon="mail-outline"
          label={label}
          sublabel={hasPassword ? state : t('settings.email.noPassword')}
          onPress={hasPassword ? () => setView('form') : undefined}
        />
      </RowCard>
    );
  }

  // The trimmed address is checked and sent, while the field keeps what was typed.
  const address = typed.trim();
  // Case is ignored, so the account's own address in capitals does not count as a new one. While
  // that address is unknown it is empty, and a valid entry differs from it. The password is not
  // trimmed: a blank may belong to it.
  const isComplete =
    isEmailAddress(address) && address.toLowerCase() !== email.toLowerCase() && password !== '';

  // The enter key of the password field leads here too, past the disabled button, so completeness
  // is checked again.
  const send = () => {
    if (!isComplete) return;
    run(async () => {
      // The fields are cleared only after this succeeds; a refusal leaves them filled for another
      // try.
      await apiRequestEmailChange(address, password, currentLanguage());
      setTyped('');
      setPassword('');
      setView('linkSent');
    }, refusalText);
  };
  // Drops the password and the last outcome but keeps the typed address, which is there again when
  // the form is reopened.
  const cancel = () => {
    setPassword('');
    tell(null);
    setView('row');
  };

  return (
    <FormCard title={label}>
      <Field
        {...VERBATIM}
        {...MOVES_ON}
        label={t('settings.email.new')}
        inputMode="email"
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={() => passwordField.current?.focus()}
      />
      <Field
        {...MASKED}
        {...SENDS}
        ref={passwordField}
        label={t('settings.email.currentPassword')}
        hint={t('settings.email.flowNote')}
        autoComplete="current-password"
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={send}
      />
      <OutcomeLine outcome={outcome} />
      <ButtonPair>
        <PrimaryButton
          variant="ghost"
          label={t('common.cancel')}
          disabled={busy}
          onPress={cancel}
          style={IN_PAIR}
        />
        <PrimaryButton
          label={t(busy ? 'common.loading' : 'settings.email.send')}
          disabled={!isComplete || busy}
          onPress={send}
          style={IN_PAIR}
        />
      </ButtonPair>
    </FormCard>
  );
}
