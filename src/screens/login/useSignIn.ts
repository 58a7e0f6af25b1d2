// Signing in with a password, and the e-mails that help when there is none at hand.
import { apiRequestMagicLink, apiRequestPasswordReset } from '#/api/authentication';
import { useAuth } from '#/auth/AuthProvider';
import { currentLanguage } from '#/i18n/i18n';
import { type Draft, typedEmail } from './draft';
import type { Entry } from './useEntry';

export type SentMail = 'link' | 'reset';

const MAILS = {
  link: { request: apiRequestMagicLink, withoutEmail: 'login.errEmailForMagic' },
  reset: { request: apiRequestPasswordReset, withoutEmail: 'login.errEmailForReset' },
} as const;

export function useSignIn(entry: Entry, draft: Draft, onSent: (mail: SentMail) => void) {
  const { login } = useAuth();
  const email = typedEmail(draft);

  const handleLogin = () => {
    if (entry.busy) return;
    if (!email || !draft.password) entry.complain('login.errCredentialsRequired');
    else entry.signIn('password', () => login(email, draft.password));
  };

  const requestMail = (mail: SentMail) => {
    const { request, withoutEmail } = MAILS[mail];
    if (!email) entry.complain(withoutEmail);
    else
      entry.requestMail(
        () => request(email, currentLanguage()),
        () => onSent(mail),
      );
  };

  return { handleLogin, requestMail };
}
