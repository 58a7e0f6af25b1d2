// Signs in to a remote computer from afar. The password lives here only while the dialog shows: it is
// sent once, and forgotten on every way out. Only the viewer closes the dialog: one that went by itself
// would leave the rest of the password to be typed on the remote desktop.
import { useEffect, useState } from 'react';
import { type TextKey, useTexts } from '#/i18n/i18n';
import type { RemoteAccount } from '#/webrtc/channels/hidMessages';
import { useHostFacts } from '../ground/HostFacts';
import { isOffered } from '../ground/offeredAccounts';
import { useSession } from '../ground/SessionContext';

export type Unlock = {
  isOpen: boolean;
  password: string;
  setPassword: (password: string) => void;
  /** Why the last try failed. */
  error: TextKey | null;
  canSend: boolean;
  open: () => void;
  cancel: () => void;
  send: () => void;
};

export function useUnlock(): Unlock {
  const t = useTexts();
  const { client, status, showToast } = useSession();
  const { accounts, selectedAccount } = useHostFacts();
  const [isOpen, setOpen] = useState(false);
  const [password, setPassword] = useState('');
  const [error, setError] = useState<TextKey | null>(null);
  const canSend = status === 'connected' && canSubmitUnlock(password, accounts, selectedAccount);

  useEffect(() => {
    return client?.onUnlockResult.listen(({ ok, reason }) => {
      if (ok) return;
      setPassword('');
      setError(unlockErrorKey(reason));
      setOpen(true);
    });
  }, [client]);

  const leave = () => {
    setPassword('');
    setOpen(false);
  };

  return {
    isOpen,
    password,
    setPassword,
    error,
    canSend,
    open: () => {
      setError(null);
      setOpen(true);
    },
    cancel: () => {
      setError(null);
      leave();
    },
    send: () => {
      if (!canSend) return;
      const username = accounts.length > 0 ? selectedAccount : undefined;
      if (!client?.sendUnlockCredential(password, username))
        showToast(t('errors.network'), 'problem');
      leave();
    },
  };
}

export function canSubmitUnlock(
  password: string,
  accounts: readonly RemoteAccount[],
  selected: string,
): boolean {
  return password !== '' && (accounts.length === 0 || isOffered(accounts, selected));
}

function unlockErrorKey(reason: string | undefined): TextKey {
  switch (reason) {
    case 'password_expired':
      return 'unlock.errorExpired';
    case 'account_locked':
      return 'unlock.errorLocked';
    default:
      return 'unlock.errorWrong';
  }
}
