// Changes the account's password, or has a link sent with which an account without one gets its first.
import { useRef, useState } from 'react';
import { ActivityIndicator, type TextInputInstance } from 'react-native';
import { apiRequestPasswordReset } from '#/api/authentication';
import { currentLanguage, type TextKey, useTexts } from '#/i18n/i18n';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { ErrorLine } from '#/ui/ErrorLine';
import { Field } from '#/ui/Field';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { Row } from '#/ui/Row';
import { SwitchRow } from '#/ui/SwitchRow';
import { useColors } from '#/ui/theme';
import { PasswordChecklist } from '../../password/PasswordChecklist';
import { isCompliantPassword } from '../../password/passwordPolicy';
import { MOVES_ON } from '../../shared/enterKey';
import { FormCard, MASKED, OutcomeLine } from '../../shared/Form';
import { RowCard } from '../../shared/Section';
import { useRequest } from '../../shared/useRequest';
import { passwordChanger } from './passwordChange';

/**
 * The codes that are told in the form. 'NO_PASSWORD_SET' is not among them, because it replaces
 * the form instead.
 */
const REFUSALS = new Map<string, TextKey>([
  ['WRONG_CURRENT', 'settings.password.errors.wrongCurrent'],
  ['RATE_LIMITED', 'settings.password.errors.rateLimited'],
  ['SAME_PASSWORD', 'settings.password.errors.same'],
  ['WEAK_PASSWORD', 'settings.password.errors.weak'],
]);

/**
 * 'changed' shows the same row as 'row' with another line under its label, and can be pressed
 * again. 'noPassword' records what the service answered, whatever the profile says.
 */
type PanelView = 'row' | 'form' | 'changed' | 'noPassword';

/** `email` is empty while the account's address is not known. */
export function PasswordPanel({ email, hasPassword }: { email: string; hasPassword: boolean }) {
  const t = useTexts();
  const [view, setView] = useState<PanelView>('row');
  // Kept here because the form is unmounted whenever it ends: the choice survives a cancelled
  // attempt, while the typed passwords go with the form.
  const [signsOthersOut, setSignsOthersOut] = useState(true);

  // A refusal by the service outweighs a profile that still claims a password. Nothing in this
  // panel leaves 'noPassword' again, so it holds until the panel is mounted anew.
  if (!hasPassword || view === 'noPassword') return <FirstPasswordRow email={email} />;
  if (view === 'form') {
    return (
      <PasswordForm
        signsOthersOut={signsOthersOut}
        onSignsOthersOut={setSignsOthersOut}
        onEnd={setView}
      />
    );
  }
  return (
    <RowCard>
      <Row
        first
        icon="key-outline"
        label={t('settings.password.title')}
        sublabel={t(view === 'changed' ? 'settings.password.changed' : 'settings.password.desc')}
        onPress={() => setView('form')}
      />
    </RowCard>
  );
}

/**
 * The row can be pressed only while the address is known and no link has been sent. A failure
 * shows no text, since its handler returns null, but the row stays open for another press.
 */
function FirstPasswordRow({ email }: { email: string }) {
  const t = useTexts();
  const { accent } = useColors();
  const { busy, run } = useRequest();
  const [isSent, setSent] = useState(false);
  const send = async () => {
    await apiRequestPasswordReset(email, currentLanguage());
    setSent(true);
  };
  return (
    <RowCard>
      <Row
        first
        icon="key-outline"
        label={t('settings.password.title')}
        sublabel={t(isSent ? 'settings.password.linkSent' : 'settings.password.noneDesc')}
        right={busy && <ActivityIndicator color={accent} />}
        onPress={isSent || !email ? undefined : () => run(send, () => null)}
      />
    </RowCard>
  );
}

/**
 * `onEnd` takes the view that follows the form: 'changed' after a success, 'row' after cancelling,
 * 'noPassword' after that refusal.
 */
type PasswordFormProps = {
  signsOthersOut: boolean;
  onSignsOthersOut: (on: boolean) => void;
  onEnd: (next: PanelView) => void;
};

function PasswordForm({ signsOthersOut, onSignsOthersOut, onEnd }: PasswordFormProps) {
  const t = useTexts();
  const { busy, outcome, run } = useRequest();
  // `passwordChanger` is passed uncalled, so React keeps the function it returns for the life of
  // the form, and with it the memory of an attempt whose answer was lost. Say a change from 'old'
  // to 'Abcdefg-12' ends in 'UNKNOWN'. If the next try with 'old' gets 'WRONG_CURRENT', the
  // function tries again with 'Abcdefg-12' as the current password. A new function at each render
  // would have forgotten the first attempt.
  const [change] = useState(passwordChanger);
  const [current, setCurrent] = useState('');
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const passwordField = useRef<TextInputInstance>(null);
  const confirmationField = useRef<TextInputInstance>(null);

  // Compared exactly, blanks and case included. The mismatch line waits for a first character in
  // the confirmation, but saving is held back by a difference from the start.
  const differs = confirmation !== password;
  // Only the new password has to meet the rules. The current one must merely be there, so one that
  // is too short by today's rules can still be replaced.
  const isComplete = current !== '' && isCompliantPassword(password) && !differs;

  const save = async () => {
    // The switch and the request mean opposite things, hence the negation: signing the others out
    // is `keepOtherSessions` false.
    await change(current, password, !signsOthersOut);
    onEnd('changed');
  };
  // Turns what `save` threw into the key of the text to show, with a general text for a code that
  // the map lacks.
  const refused = (error: unknown) => {
    const code = error instanceof Error ? error.message : '';
    // This takes the form off the screen, so the text returned below is not what the user gets to
    // see.
    if (code === 'NO_PASSWORD_SET') onEnd('noPassword');
    return REFUSALS.get(code) ?? 'settings.password.errors.unknown';
  };

  return (
    <FormCard title={t('settings.password.title')}>
      <Field
        {...MASKED}
        {...MOVES_ON}
        label={t('settings.password.current')}
        autoComplete="current-password"
        value={current}
        onChangeText={setCurrent}
        onSubmitEditing={() => passwordField.current?.focus()}
      />
      <Field
        {...MASKED}
        {...MOVES_ON}
        ref={passwordField}
        label={t('settings.password.new')}
        autoComplete="new-password"
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={() => confirmationField.current?.focus()}
      />
      <PasswordChecklist password={password} />
      <Field
        {...MASKED}
        ref={confirmationField}
        label={t('settings.password.confirm')}
        autoComplete="new-password"
        value={confirmation}
        onChangeText={setConfirmation}
      />
      {confirmation !== '' && differs && <ErrorLine text={t('settings.password.mismatch')} />}
      <SwitchRow
        first
        label={t('settings.password.signOutOthers')}
        sublabel={t(`settings.password.signOutOthers${signsOthersOut ? 'On' : 'Off'}`)}
        value={signsOthersOut}
        disabled={busy}
        onChange={onSignsOthersOut}
      />
      <OutcomeLine outcome={outcome} />
      <ButtonPair>
        <PrimaryButton
          variant="ghost"
          label={t('common.cancel')}
          disabled={busy}
          onPress={() => onEnd('row')}
          style={IN_PAIR}
        />
        <PrimaryButton
          label={t(busy ? 'common.loading' : 'settings.password.save')}
          disabled={!isComplete || busy}
          onPress={() => run(save, refused)}
          style={IN_PAIR}
        />
      </ButtonPair>
    </FormCard>
  );
}
