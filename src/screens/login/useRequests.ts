// What the sign-in screen asks of the service: one request at a time. A newer one, or the end of the
// screen, makes the answer of an older one come too late.
import { useEffect, useState } from 'react';
import { Epoch } from '#/common/Epoch';
import { withTimeLimit } from '#/common/timeLimit';
import type { Road } from './failures';

// A network that never answers must not keep the form locked. Should a sign-in be answered later
// after all, its session opens and the shell leaves this screen.
const REQUEST_LIMIT_MS = 30_000;

type Errand = Road | 'mail';

export function useRequests() {
  const [running, setRunning] = useState<Errand | null>(null);
  const [epoch] = useState(() => new Epoch());
  useEffect(() => () => epoch.end(), [epoch]);

  const send = <Reply>(
    errand: Errand,
    request: () => Promise<Reply>,
    onReply: (reply: Reply) => void,
    onFailure: (error: unknown) => void,
  ) => {
    const isCurrent = epoch.begin();
    const settle = (act: () => void) => {
      if (!isCurrent()) return;
      setRunning(null);
      act();
    };
    setRunning(errand);
    withTimeLimit(REQUEST_LIMIT_MS, request).then(
      (reply) => settle(() => onReply(reply)),
      (error: unknown) => settle(() => onFailure(error)),
    );
  };

  /** Loses interest in the answer of this errand, if it is the one under way. */
  const drop = (errand: Errand) => {
    if (running !== errand) return;
    epoch.end();
    setRunning(null);
  };

  return { busy: running !== null, send, drop };
}
