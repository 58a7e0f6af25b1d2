// The way into the account, whichever road the user takes: the second factor that may be asked for
// in between, and what went wrong.
import { useState } from 'react';
import type { LoginResult, SecondFactorChallenge } from '#/api/authentication';
import { useAuth } from '#/auth/AuthProvider';
import { useTexts } from '#/i18n/i18n';
import { type Complaint, failureOf, type Road, wasAnswered } from './failures';
import { useChallengeExpiry } from './useChallengeExpiry';
import { useLockoutCountdown } from './useLockoutCountdown';
import { useRequests } from './useRequests';

export type Entry = ReturnType<typeof useEntry>;

export function useEntry(onAuthenticated: () => void) {
  const t = useTexts();
  const { busy, send, drop } = useRequests();
  const { wasThrownOut, awaitsLine } = useAuth();
  /** Undefined until there is something newer to say than why the user is here. */
  const [complaint, setComplaint] = useState<Complaint | null>();
  const [challenge, setChallenge] = useState<SecondFactorChallenge | null>(null);

  const cancel2fa = () => {
    drop('secondFactor');
    setChallenge(null);
    setComplaint(null);
  };
  useChallengeExpiry(challenge?.challengeToken ?? null, cancel2fa);
  const lockout = useLockoutCountdown(() => {
    if (challenge) cancel2fa();
  });

  const holdChallenge = (next: SecondFactorChallenge) => {
    // Whoever is asked for a second factor is locked no more, whatever the countdown says.
    lockout.clear();
    setChallenge(next);
  };

  const explain = (road: Road) => (error: unknown) => {
    const failure = failureOf(road, error);
    if ('lockedMinutes' in failure) lockout.start(failure.lockedMinutes);
    else setComplaint(failure.complaint);
  };

  const errorText = () => {
    if (lockout.minutes) return t('login.errLockedRetry', { count: lockout.minutes });
    if (complaint === undefined) {
      if (wasThrownOut) return t('errors.sessionExpired');
      if (awaitsLine) return t('login.sessionAwaitsLine');
    }
    if (!complaint) return null;
    const { text, attemptsRemaining: count } = complaint;
    return count === undefined ? t(text) : `${t(text)} ${t('login.attemptsRemaining', { count })}`;
  };

  return {
    busy,
    /** What the error line says. */
    error: errorText(),
    complain: (text: Complaint['text'] | null) => setComplaint(text && { text }),
    /** A lock belongs to the account that was tried, not to the next one. */
    forgetLock: lockout.clear,
    challenge,
    cancel2fa,

    /** By a password or an e-mailed link, either of which may lead to a second factor. */
    signIn: (road: 'password' | 'link', request: () => Promise<LoginResult>) => {
      setComplaint(null);
      const arrive = (result: LoginResult) =>
        'requires2fa' in result ? holdChallenge(result) : onAuthenticated();
      send(road, request, arrive, explain(road));
    },

    /** By a code or with a new account, which leads straight in. */
    open: (road: 'secondFactor' | 'signUp', request: () => Promise<void>) => {
      setComplaint(null);
      send(road, request, onAuthenticated, explain(road));
    },

    /** Asks for an e-mail. A refusal counts as sent too: it must not tell who has an account. */
    requestMail: (request: () => Promise<void>, onSent: () => void) => {
      setComplaint(null);
      send('mail', request, onSent, (error) =>
        wasAnswered(error) ? onSent() : setComplaint({ text: 'login.errNetwork' }),
      );
    },
  };
}
