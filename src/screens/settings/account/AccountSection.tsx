// The signed-in account: its address, its password, its logins and its end.
import { useState } from 'react';
import { ActivityIndicator } from 'react-native';
import { type AccountRecord, apiGetMe, apiResendEmailVerification } from '#/api/account';
import { useAuth } from '#/auth/AuthProvider';
import { useSignOut } from '#/auth/useSignOut';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { confirmDialog, showDialog } from '#/ui/dialogs/dialogs';
import { Row } from '#/ui/Row';
import { useColors } from '#/ui/theme';
import { RowCard, Section } from '../../shared/Section';
import { useAccountRead } from '../../shared/useAccountRead';
import { useRequest } from '../../shared/useRequest';
import { AccountDeletion } from '../deletion/AccountDeletion';
import { LoginsRow } from '../logins/LoginsRow';
import { EmailPanel } from './EmailPanel';
import { PasswordPanel } from './PasswordPanel';

/**
 * The account record without the one field that this section has no use for.
 */
type Profile = Omit<AccountRecord, 'watermarkRequired'>;

/**
 * Stands in for the profile until one is read. It is the quiet case: with a verified address no
 * verification card flashes up, and with a password the panels show their usual rows. The empty
 * address tells them that it is not known yet.
 */
const ASSUMED: Profile = { email: '', emailVerified: true, hasPassword: true, deleteAfter: null };

/**
 * Reads one profile for all of its rows, so they work from the same answer. A new deletion date is
 * merged into the held profile, which keeps the other fields; in doubt, the profile is read again.
 */
export function AccountSection() {
  const t = useTexts();
  const signOut = useSignOut();
  const profile = useAccountRead<Profile>(apiGetMe, ASSUMED);
  const { email, emailVerified, hasPassword, deleteAfter } = profile.value;
  return (
    <Section label={t('settings.account')}>
      {!emailVerified && <VerificationCard />}
      <EmailPanel email={email} hasPassword={hasPassword} />
      <PasswordPanel email={email} hasPassword={hasPassword} />
      <RowCard>
        <LoginsRow />
        <Row danger icon="log-out-outline" label={t('settings.logout')} onPress={signOut} />
        <SignOutEverywhereRow />
        <AccountDeletion
          hasPassword={hasPassword}
          deleteAfter={deleteAfter}
          onChange={(date) => profile.amend((held) => ({ ...held, deleteAfter: date }))}
          onDoubt={profile.reload}
        />
      </RowCard>
    </Section>
  );
}

/**
 * Offers to send the verification mail again. Once a mail is sent, the row loses its press
 * handler, so a mounted card leads to one successful request at most.
 */
function VerificationCard() {
  const t = useTexts();
  const { accent } = useColors();
  const until = useLifetime();
  const { busy, run } = useRequest();
  const [isSent, setSent] = useState(false);

  // Returns null so that it can also end the failure handler given to `run`: the dialog has told
  // the failure, and no text is left to show.
  const say = (message: TextKey) => {
    showDialog({ title: t('settings.account'), message: t(message), until });
    return null;
  };
  // A rejected request skips both steps after the await, so the row stays pressable and `run` gets
  // the error.
  const resend = async () => {
    await apiResendEmailVerification();
    setSent(true);
    say('settings.verify.resendSent');
  };

  return (
    <RowCard>
      <Row
        first
        icon="alert-circle-outline"
        label={t('settings.verify.hint')}
        sublabel={t(isSent ? 'settings.verify.resendSent' : 'settings.verify.resend')}
        right={busy && <ActivityIndicator color={accent} />}
        onPress={isSent ? undefined : () => run(resend, () => say('settings.verify.resendError'))}
      />
    </RowCard>
  );
}

/** Never aborted: only the user closes what it stands for. */
const UNTIL_READ = new AbortController().signal;

/**
 * The two dialogs end differently: the question is bound to this row's lifetime, while the notice
 * of a failure has to outlast it, since a failed attempt can also end the session and remove the
 * screen.
 */
function SignOutEverywhereRow() {
  const t = useTexts();
  const { error } = useColors();
  const { logoutAll } = useAuth();
  const until = useLifetime();
  const { busy, run } = useRequest();
  const title = t('settings.logoutAllConfirmTitle');

  const ask = async () => {
    const confirmed = await confirmDialog({
      title,
      message: t('settings.logoutAllConfirmMsg'),
      action: t('settings.logoutAllConfirm'),
      destructive: true,
      until,
    });
    // Without a confirmation no request is made.
    if (!confirmed) return;
    run(logoutAll, () => {
      // This screen may have gone with the session, as after a success.
      showDialog({ title, message: t('settings.logoutAllError'), until: UNTIL_READ });
      return null;
    });
  };

  return (
    <Row
      danger
      icon="log-out-outline"
      label={t('settings.logoutAll')}
      sublabel={t('settings.logoutAllSub')}
      right={busy && <ActivityIndicator color={error} />}
      disabled={busy}
      onPress={() => void ask()}
    />
  );
}
