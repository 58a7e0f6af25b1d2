// The account session of this device: opened by a sign-in, restored and kept fresh by its refresh
// token, ended by a sign-out or by the service.

import {
  deleteAccountTokens,
  readKeepLoggedIn,
  readRefreshToken,
  storeAccessToken,
  storeKeepLoggedIn,
  storeRefreshToken,
} from '#/api/accountTokens';
import { doitPurgerLaSession, getApiToken, setApiToken } from '#/api/apiClient';
import {
  apiLogin,
  apiLogout,
  apiLogoutAll,
  apiRefreshTokens,
  apiRegister,
  apiVerify2fa,
  apiVerifyMagicLink,
  type LoginResult,
  type TokenPair,
} from '#/api/authentication';
import { creerVolUnique } from '#/api/singleFlight';
import { Epoch } from '#/common/Epoch';
import { Store } from '#/common/Store';
import { withTimeLimit } from '#/common/timeLimit';
import { defaultPushEnv, registerPushDevice, unregisterPushDevice } from '#/push/pushDevice';
import { isClientStationMode, loadStation } from '#/station/stationStore';
import { endTechnicianSession } from '#/station/technicianSession';

// A network that never answers must neither hold up the start or a sign-out, nor keep later
// refreshes waiting behind a dead one.
const START_LIMIT_MS = 10_000;
const SIGN_OUT_LIMIT_MS = 10_000;
const REFRESH_LIMIT_MS = 30_000;

export type AccountState = {
  accessToken: string | null;
  isLoading: boolean;
  keepLoggedIn: boolean;
};

export class AccountSession {
  readonly #state = new Store<AccountState>({
    accessToken: null,
    isLoading: true,
    keepLoggedIn: true,
  });
  readonly #sessions = new Epoch();
  readonly #attempts = new Epoch();
  #refreshToken: string | null = null;
  #shareRefresh = creerVolUnique<boolean>();

  readonly get = this.#state.get;
  readonly subscribe = this.#state.subscribe;

  #set(change: Partial<AccountState>): void {
    this.#state.set({ ...this.#state.get(), ...change });
  }

  /** Restores the session of the last run. */
  async start(): Promise<void> {
    try {
      if ((await loadStation()).load === 'present') return;
      const keepLoggedIn = await readKeepLoggedIn();
      this.#set({ keepLoggedIn });
      if (!keepLoggedIn) {
        storeRefreshToken(null);
        return;
      }
      this.#refreshToken = await readRefreshToken();
      if (!this.#refreshToken) return;
      await withTimeLimit(START_LIMIT_MS, this.refreshSession);
    } catch {
      // Whatever could not be read or reached: the app starts signed out.
    } finally {
      this.#set({ isLoading: false });
    }
  }

  #hold(tokens: TokenPair): void {
    this.#refreshToken = tokens.refreshToken;
    setApiToken(tokens.accessToken);
    this.#set({ accessToken: tokens.accessToken });
    storeAccessToken(tokens.accessToken);
    storeRefreshToken(this.#state.get().keepLoggedIn ? tokens.refreshToken : null);
  }

  #open(tokens: TokenPair): void {
    if (isClientStationMode()) return;
    this.#endCurrent();
    this.#hold(tokens);
    this.#registerPush();
  }

  /** From here on, answers that belong to the session so far change nothing. */
  #endCurrent(): void {
    this.#sessions.end();
    this.#shareRefresh = creerVolUnique();
    this.#refreshToken = null;
    setApiToken(null);
  }

  #registerPush(): void {
    void registerPushDevice(defaultPushEnv);
  }

  /** Forgets the session on this device, without a word to the service. */
  readonly purge = async (): Promise<void> => {
    this.#endCurrent();
    this.#set({ accessToken: null });
    await deleteAccountTokens();
  };

  /** True when new tokens are in place. Concurrent callers share one refresh. */
  readonly refreshSession = (): Promise<boolean> =>
    this.#shareRefresh(async () => {
      const current = this.#sessions.watch();
      const refreshToken = this.#refreshToken;
      if (!refreshToken || isClientStationMode()) return false;
      try {
        const tokens = await withTimeLimit(REFRESH_LIMIT_MS, (signal) =>
          apiRefreshTokens(refreshToken, signal),
        );
        if (!current() || isClientStationMode()) return false;
        const isRestored = this.#state.get().accessToken === null;
        this.#hold(tokens);
        if (isRestored) this.#registerPush();
        return true;
      } catch (error) {
        if (current() && doitPurgerLaSession(error)) await this.purge();
        return false;
      }
    });

  /** The refresh of the REST client: gives the new token. */
  readonly renewToken = async (): Promise<string | null> =>
    (await this.refreshSession()) ? getApiToken() : null;

  /** Opens the session that a way into the account leads to, unless the user has tried another way
   * since: the answer to the first one may come last. */
  async #enter(request: Promise<LoginResult>): Promise<LoginResult> {
    const isLatest = this.#attempts.begin();
    const result = await request;
    if (!isLatest()) throw new Error('SUPERSEDED');
    if (!('requires2fa' in result)) this.#open(result);
    return result;
  }

  readonly login = (email: string, password: string): Promise<LoginResult> =>
    this.#enter(apiLogin(email, password));

  readonly loginWithMagicLink = (token: string): Promise<LoginResult> =>
    this.#enter(apiVerifyMagicLink(token));

  readonly register = async (
    email: string,
    password: string,
    firstName?: string,
  ): Promise<void> => {
    await this.#enter(apiRegister(email, password, firstName));
  };

  readonly verify2fa = async (challengeToken: string, code: string): Promise<void> => {
    await this.#enter(apiVerify2fa(challengeToken, code));
  };

  readonly logout = async (): Promise<void> => {
    if (isClientStationMode()) return endTechnicianSession('ended');
    if (!this.#refreshToken) return;
    const current = this.#sessions.watch();
    await withTimeLimit(SIGN_OUT_LIMIT_MS, async () => {
      await unregisterPushDevice();
      if (current()) await apiLogout();
    }).catch(() => undefined);
    if (current()) await this.purge();
  };

  /** Fails, and leaves the user signed in, when the service did not end the other logins. */
  readonly logoutAll = async (): Promise<void> => {
    if (isClientStationMode()) return endTechnicianSession('ended');
    const current = this.#sessions.watch();
    await unregisterPushDevice();
    if (!current()) return;
    try {
      await apiLogoutAll();
    } catch (error) {
      if (current()) this.#registerPush();
      throw error;
    }
    if (current()) await this.purge();
  };

  readonly setKeepLoggedIn = (keepLoggedIn: boolean): void => {
    this.#set({ keepLoggedIn });
    storeKeepLoggedIn(keepLoggedIn);
    if (!keepLoggedIn) storeRefreshToken(null);
    else if (this.#refreshToken) storeRefreshToken(this.#refreshToken);
  };
}
