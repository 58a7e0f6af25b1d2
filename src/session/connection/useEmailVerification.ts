// What a user whose e-mail address is not verified yet can do from a refused session.
import { useState } from 'react';
import { apiResendEmailVerification } from '#/api/account';
import { useAuth } from '#/auth/AuthProvider';
import { useLifetime } from '#/common/useLifetime';
import { useSession } from '../ground/SessionContext';

type EmailVerification = {
  resent: 'idle' | 'sending' | 'sent' | 'error';
  resend: () => Promise<void>;
  isRetrying: boolean;
  /** Takes up the verified address, and goes back to where devices are chosen. */
  retry: () => Promise<void>;
};

export function useEmailVerification(): EmailVerification {
  const { refreshSession } = useAuth();
  const { quit } = useSession();
  const [resent, setResent] = useState<EmailVerification['resent']>('idle');
  const [isRetrying, setRetrying] = useState(false);
  const stay = useLifetime();
  return {
    resent,
    resend: async () => {
      setResent('sending');
      try {
        await apiResendEmailVerification();
        setResent('sent');
      } catch {
        setResent('error');
      }
    },
    isRetrying,
    retry: async () => {
      setRetrying(true);
      await refreshSession().catch(() => false);
      if (!stay.aborted) quit();
    },
  };
}
