// Answering a second-factor challenge with a code.
import { useState } from 'react';
import type { SecondFactorChallenge } from '#/api/authentication';
import { useAuth } from '#/auth/AuthProvider';
import type { Entry } from './useEntry';

export function useSecondFactor(entry: Entry, { challengeToken }: SecondFactorChallenge) {
  const { verify2fa } = useAuth();
  const [typed, setTyped] = useState('');
  // Authenticators show it as "123 456".
  const code = typed.replace(/\s/g, '');

  const handleVerify = () => {
    if (code && !entry.busy) entry.open('secondFactor', () => verify2fa(challengeToken, code));
  };

  return { typed, setTyped, canVerify: code !== '', handleVerify };
}
