// Something that the service knows of the account, read anew with every new token. A failed read
// leaves what is held.
import { type SetStateAction, useEffect, useEffectEvent, useRef, useState } from 'react';
import { endsSession } from '#/api/ApiError';
import { getApiToken } from '#/api/apiClient';
import { useAuth } from '#/auth/AuthProvider';
import { Epoch } from '#/common/Epoch';
import { withTimeLimit } from '#/common/timeLimit';
import { ANSWER_LIMIT_MS } from './useLoadedList';

type AccountRead<Value> = {
  value: Value;
  /** The last read failed, and no other runs. */
  hasFailed: boolean;
  /** Notes a change that the service has just made; a read begun before it no longer counts. */
  amend: (change: SetStateAction<Value>) => void;
  reload: () => void;
};

export function useAccountRead<Value>(
  read: () => Promise<Value>,
  atFirst: Value,
): AccountRead<Value> {
  const { accessToken } = useAuth();
  const [value, setValue] = useState(atFirst);
  const [hasFailed, setFailed] = useState(false);
  const [reads] = useState(() => new Epoch());
  const isReading = useRef((): boolean => false);
  /** The token that held when the last read ended. */
  const answeredWith = useRef<string | null>(null);

  const load = () => {
    const isCurrent = reads.begin();
    const askedWith = getApiToken();
    isReading.current = isCurrent;
    setFailed(false);
    const settle = (act: () => void) => {
      if (!isCurrent()) return;
      reads.end();
      answeredWith.current = getApiToken();
      act();
    };
    withTimeLimit(ANSWER_LIMIT_MS, () => read()).then(
      (answer) => settle(() => setValue(answer)),
      (error: unknown) =>
        settle(() => {
          const isOutdated = getApiToken() !== askedWith && !endsSession(error);
          if (isOutdated) load();
          else setFailed(true);
        }),
    );
  };

  // The read itself may have brought the new token on, and was repeated with it. Another one would do the
  // same, for as long as the service refuses it.
  const follow = useEffectEvent((token: string) => {
    if (!isReading.current() && answeredWith.current !== token) load();
  });
  useEffect(() => {
    if (accessToken) follow(accessToken);
  }, [accessToken]);
  useEffect(() => () => reads.end(), [reads]);

  return {
    value,
    hasFailed,
    amend(change) {
      reads.end();
      setValue(change);
    },
    reload: load,
  };
}
