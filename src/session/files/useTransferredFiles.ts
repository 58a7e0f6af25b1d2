// The names of the files that arrived whole in this session, either way, oldest first.
import { useEffect, useState } from 'react';
import { useSession } from '../ground/SessionContext';

export function useTransferredFiles(): string[] {
  const { client } = useSession();
  const [names, setNames] = useState<string[]>([]);
  useEffect(
    () =>
      client?.onFileTransferProgress(({ status, filename }) => {
        if (status === 'completed') setNames((before) => [...before, filename]);
      }),
    [client],
  );
  return names;
}
