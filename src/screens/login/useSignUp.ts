// Creating an account.
import { useState } from 'react';
import { useAuth } from '#/auth/AuthProvider';
import { type Draft, typedEmail } from './draft';
import { signUpFault } from './signUpRules';
import type { Entry } from './useEntry';

export function useSignUp(entry: Entry, draft: Draft) {
  const { register } = useAuth();
  const [confirmation, setConfirmation] = useState('');
  const [termsAccepted, setTermsAccepted] = useState(false);

  const handleSignup = () => {
    if (entry.busy) return;
    // The draft and the confirmation are judged together, and a fault is told before consent is
    // looked at.
    const fault = signUpFault({ ...draft, confirmation });
    if (fault) {
      entry.complain(fault);
      return;
    }
    // Missing consent ends the attempt without a complaint.
    if (!termsAccepted) return;
    // A name of nothing but blanks becomes undefined; the password goes out untrimmed.
    const firstName = draft.firstName.trim() || undefined;
    entry.open('signUp', () => register(typedEmail(draft), draft.password, firstName));
  };

  return { confirmation, setConfirmation, termsAccepted, setTermsAccepted, handleSignup };
}
