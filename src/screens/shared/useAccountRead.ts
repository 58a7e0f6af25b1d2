// Something that the service knows of the account, read anew with every new token. A failed read
// leaves what is held.
import { type SetStateAction, useEffect, useState } from 'react';
import { useAuth } from '#/auth/AuthProvider';
import { Epoch } from '#/common/Epoch';

type AccountRead<Value> = {
  value: Value;
  /** The last read failed, and no other runs. */
  hasFailed: boolean;
  /** Notes a change that the service has just made; a read begun before it no longer counts. */
  amend: (change: SetStateAction<Value>) => void;
  reload: () => void;
};

function load<Value>(
  reads: Epoch,
  read: () => Promise<Value>,
  put: (value: Value) => void,
  setFailed: (hasFailed: boolean) => void,
): void {
  const isCurrent = reads.begin();
  setFailed(false);
  read().then(
    (value) => isCurrent() && put(value),
    () => isCurrent() && setFailed(true),
  );
}

export function useAccountRead<Value>(
  read: () => Promise<Value>,
  atFirst: Value,
): AccountRead<Value> {
  const { accessToken } = useAuth();
  const [value, setValue] = useState(atFirst);
  const [hasFailed, setFailed] = useState(false);
  const [reads] = useState(() => new Epoch());

  useEffect(() => {
    if (accessToken) load(reads, read, setValue, setFailed);
    return () => reads.end();
  }, [accessToken, read, reads]);

  return {
    value,
    hasFailed,
    amend(change) {
      reads.end();
      setValue(change);
    },
    reload: () => load(reads, read, setValue, setFailed),
  };
}
