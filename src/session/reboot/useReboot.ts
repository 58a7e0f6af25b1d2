// Restarts the remote machine, once the viewer has confirmed it.
import { useEffect, useState } from 'react';
import { REBOOT_NOTICE_MS } from '../rules/reboot';
import { useSession } from '../SessionContext';

export type Reboot = {
  isAsking: boolean;
  /** A request has left a moment ago. */
  wasRequested: boolean;
  ask: () => void;
  cancel: () => void;
  confirm: () => void;
};

export function useReboot(): Reboot {
  const { client } = useSession();
  const [isAsking, setAsking] = useState(false);
  const [wasRequested, setRequested] = useState(false);

  useEffect(() => {
    if (!wasRequested) return;
    const end = setTimeout(() => setRequested(false), REBOOT_NOTICE_MS);
    return () => clearTimeout(end);
  }, [wasRequested]);

  return {
    isAsking,
    wasRequested,
    ask: () => setAsking(true),
    cancel: () => setAsking(false),
    confirm: () => {
      setAsking(false);
      if (client?.sendReboot(false)) setRequested(true);
    },
  };
}
