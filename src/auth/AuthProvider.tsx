// Shares the signed-in user with every screen, and keeps the session fresh while the app runs.
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import { setRefreshHandler, setSessionRevokedHandler } from '#/api/apiClient';
import type { LoginResult } from '#/api/authentication';
import { onAppActiveChange } from '#/platform/device/appState';
import { setAuthCheckHandler } from '#/push/notifications';
import { useStation } from '#/station/stationStore';
import {
  endTechnicianSession,
  getTechnicianToken,
  subscribeTechnicianSession,
} from '#/station/technicianSession';
import { AccountSession } from './AccountSession';

const REFRESH_INTERVAL_MS = 720_000;
/** A session that could not be restored, for want of a network, is tried again this often. */
const RESTORE_INTERVAL_MS = 15_000;

type AuthState = {
  /** The account's token; on a client station the technician's, while one is signed in. */
  accessToken: string | null;
  /** True until the session of the last run has been restored, or has not. */
  isLoading: boolean;
  /** The service is being told of a sign-out. The user's screens have gone already. */
  isSigningOut: boolean;
  /** The service ended the last session; the user did not. */
  wasThrownOut: boolean;
  /** The session is that of the last run: nobody has signed in since. */
  isRestored: boolean;
  /** The session of the last run comes back by itself, with the line. */
  awaitsLine: boolean;
  /** Whether the next start restores the session. */
  keepLoggedIn: boolean;
  login: (email: string, password: string) => Promise<LoginResult>;
  loginWithMagicLink: (token: string) => Promise<LoginResult>;
  register: (email: string, password: string, firstName?: string) => Promise<void>;
  verify2fa: (challengeToken: string, code: string) => Promise<void>;
  /** Never fails. */
  logout: (endedBy?: 'user' | 'service') => Promise<void>;
  /** Signs out every login of the account; fails when the service did not do it. */
  logoutAll: () => Promise<void>;
  refreshSession: () => Promise<boolean>;
  setKeepLoggedIn: (keep: boolean) => void;
};

const AuthContext = createContext<AuthState | null>(null);

export function AuthProvider({ children }: { children: ReactNode }) {
  const [session] = useState(() => new AccountSession());
  const account = useSyncExternalStore(session.subscribe, session.get);
  const technicianToken = useSyncExternalStore(subscribeTechnicianSession, () =>
    getTechnicianToken(),
  );
  const onStation = useStation().load === 'present';

  useEffect(() => {
    setRefreshHandler(session.renewToken);
    setAuthCheckHandler(session.refreshSession);
    setSessionRevokedHandler(() => {
      endTechnicianSession('revoked');
      void session.endedByService();
    });
    const stopWatching = onAppActiveChange((active) => {
      if (active) void session.refreshSession();
    });
    void session.start();
    return () => {
      stopWatching();
      setRefreshHandler(null);
      setAuthCheckHandler(null);
      setSessionRevokedHandler(null);
    };
  }, [session]);

  useEffect(() => {
    if (onStation) void session.purge();
  }, [onStation, session]);

  const { accessToken } = account;
  useEffect(() => {
    // Nothing happens where there is no session to refresh or restore.
    const interval = accessToken ? REFRESH_INTERVAL_MS : RESTORE_INTERVAL_MS;
    const timer = setInterval(session.refreshSession, interval);
    return () => clearInterval(timer);
  }, [accessToken, session]);

  return (
    <AuthContext
      value={{
        accessToken: onStation ? technicianToken : accessToken,
        isLoading: account.isLoading,
        isSigningOut: account.isSigningOut,
        wasThrownOut: account.wasThrownOut,
        isRestored: account.isRestored,
        awaitsLine: account.awaitsLine,
        keepLoggedIn: account.keepLoggedIn,
        login: session.login,
        loginWithMagicLink: session.loginWithMagicLink,
        register: session.register,
        verify2fa: session.verify2fa,
        logout: session.logout,
        logoutAll: session.logoutAll,
        refreshSession: session.refreshSession,
        setKeepLoggedIn: session.setKeepLoggedIn,
      }}
    >
      {children}
    </AuthContext>
  );
}

export function useAuth(): AuthState {
  const state = useContext(AuthContext);
  if (!state) throw new Error('useAuth must be used within AuthProvider');
  return state;
}
