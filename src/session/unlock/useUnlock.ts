// Signs in to a remote computer from afar. The password lives here only while the dialog shows: it is
// sent once, and forgotten on every way out. While the session lasts, only the viewer closes the dialog:
// one that went by itself would leave the rest of the password to be typed on the remote desktop.
import { useEffect, useRef, useState } from 'react';
import { type TextKey, useTexts } from '#/i18n/i18n';
import type { RemoteAccount } from '#/webrtc/channels/hidMessages';
import { useConnection } from '../connection/ConnectionContext';
import { isSessionOver } from '../connection/sessionSituation';
import { useHostFacts } from '../ground/HostFacts';
import { isOffered } from '../ground/offeredAccounts';
import { useSession } from '../ground/SessionContext';

/** A password that a computer has left unanswered for so long keeps no later one's answer from being told. */
const LONGEST_ANSWER_MS = 30_000;

export type Unlock = {
  isOpen: boolean;
  password: string;
  setPassword: (password: string) => void;
  chooseAccount: (username: string) => void;
  /** Why the last try failed. */
  error: TextKey | null;
  canSend: boolean;
  open: () => void;
  cancel: () => void;
  send: () => void;
};

export function useUnlock(): Unlock {
  const t = useTexts();
  const { client, status, hidOpen, showToast } = useSession();
  const isOver = isSessionOver(useConnection().situation);
  const { accounts, selectedAccount, selectAccount, preloginLocked } = useHostFacts();
  const [isOpen, setOpen] = useState(false);
  const [password, setPassword] = useState('');
  /** Whose password it is, once it is begun; "" while nobody was chosen. */
  const [owner, setOwner] = useState('');
  const [error, setError] = useState<TextKey | null>(null);
  /** When each password left that was not answered yet on this connection, oldest first. */
  const underWay = useRef<readonly number[]>([]);
  // Where a new list has put another account in its owner's place, it would count as a wrong try there.
  const isOwners = owner === '' || owner === selectedAccount;
  const canSend =
    status === 'connected' && isOwners && canSubmitUnlock(password, accounts, selectedAccount);

  useEffect(() => {
    return client?.onUnlockResult.listen(({ ok, reason }) => {
      if (underWay.current.length === 0) return;
      underWay.current = underWay.current.slice(1);
      if (ok) setError(null);
      // An older one says nothing: the newest decides.
      if (ok || underWay.current.length > 0) return;
      // Whoever has opened the dialog meanwhile may be in the middle of the next password.
      setError(unlockErrorKey(reason));
      setOpen(true);
    });
  }, [client]);
  useEffect(() => {
    if (!hidOpen) return;
    return () => {
      underWay.current = [];
    };
  }, [hidOpen]);

  const leave = () => {
    setPassword('');
    setOpen(false);
  };

  // The dialog would hide why nothing can be unlocked any more.
  if (isOver && isOpen) leave();

  return {
    isOpen,
    password,
    setPassword: (text) => {
      if (password === '') setOwner(selectedAccount);
      setPassword(text);
    },
    chooseAccount: (username) => {
      setOwner(username);
      selectAccount(username);
    },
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
      // Where somebody on site was faster, there is nothing left to unlock.
      if (preloginLocked) {
        const username = accounts.length > 0 ? selectedAccount : undefined;
        if (client?.sendUnlockCredential(password, username)) {
          const now = Date.now();
          const awaited = underWay.current.filter((sentAt) => now - sentAt < LONGEST_ANSWER_MS);
          underWay.current = [...awaited, now];
        } else showToast(t('errors.network'), 'problem');
      }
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
