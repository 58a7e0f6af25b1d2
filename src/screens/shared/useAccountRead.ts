// Something that the service knows of the account, read anew with every new token. A failed read
// leaves what is held.
import { type SetStateAction, useEffect, useState } from 'react';
import { useAuth } from '#/auth/AuthProvider';
import { Epoch } from '#/common/Epoch';

type AccountRead<Value> = {
  value: Value;
  /** Notes a change that the service has just made; a read begun before it no longer counts. */
  amend: (change: SetStateAction<Value>) => void;
  reload: () => void;
};

function load<Value>(reads: Epoch, read: () => Promise<Value>, put: (value: Value) => void): void {
  const isCurrent = reads.begin();
  read().then(
    (value) => isCurrent() && put(value),
    () => undefined,
  );
}

export function useAccountRead<Value>(
  read: () => Promise<Value>,
  atFirst: Value,
): AccountRead<Value> {
  const { accessToken } = useAuth();
  const [value, setValue] = useState(atFirst);
  const [reads] = useState(() => new Epoch());

  useEffect(() => {
    if (accessToken) load(reads, read, setValue);
    return () => reads.end();
  }, [accessToken, read, reads]);

  return {
    value,
    amend(change) {
      reads.end();
      setValue(change);
    },
    reload: () => load(reads, read, setValue),
  };
}
