// Where the connection stands and what it waits for, for whoever shows it: status texts, overlays, the
// safety code.
import { createContext, useContext } from 'react';
import type { SessionErrorKey } from './sessionEnd';
import type { SessionSituation, Waits } from './sessionSituation';

export type Connection = Waits & {
  /** The status and the waits in one word. */
  situation: SessionSituation;
  /** Why the session failed or ended; it stays for as long as the screen does. */
  errorKey: SessionErrorKey | null;
  /** An administrator's own words for a rejection. */
  errorDetail: string | null;
  /** Of the connection that is up now. */
  safetyCode: string | null;
  /** When the session first came up, in milliseconds. */
  connectedSince: number | null;
  /** Asks once more after the phone's capture was not allowed. */
  retryCapture: () => void;
};

export const ConnectionContext = createContext<Connection | null>(null);

export function useConnection(): Connection {
  const connection = useContext(ConnectionContext);
  if (!connection) throw new Error('useConnection must be used within a session screen');
  return connection;
}
