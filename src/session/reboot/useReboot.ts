// Restarts the remote machine, once the viewer has confirmed it.
import { useEffect, useState } from 'react';
import { useTexts } from '#/i18n/i18n';
import { useConnection } from '../connection/ConnectionContext';
import { isSessionOver } from '../connection/sessionSituation';
import { useSession } from '../ground/SessionContext';

/** How long the banner says that a restart was asked for. */
const REBOOT_NOTICE_MS = 12_000;

export type Reboot = {
  isAsking: boolean;
  /** A request has left a moment ago. */
  wasRequested: boolean;
  ask: () => void;
  cancel: () => void;
  confirm: () => void;
};

export function useReboot(): Reboot {
  const t = useTexts();
  const { client, showToast } = useSession();
  const isOver = isSessionOver(useConnection().situation);
  const [isAsking, setAsking] = useState(false);
  const [wasRequested, setRequested] = useState(false);

  useEffect(() => {
    if (!wasRequested) return;
    const end = setTimeout(() => setRequested(false), REBOOT_NOTICE_MS);
    return () => clearTimeout(end);
  }, [wasRequested]);

  // A host that comes back may revive the session, and the question would come back with it.
  if (isOver && isAsking) setAsking(false);

  return {
    isAsking,
    wasRequested,
    ask: () => setAsking(true),
    cancel: () => setAsking(false),
    confirm: () => {
      setAsking(false);
      if (client?.sendReboot(false)) setRequested(true);
      else showToast(t('errors.network'), 'problem');
    },
  };
}
