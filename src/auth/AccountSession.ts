// The account session of this device: opened by a sign-in, restored and kept fresh by its refresh
// token, ended by a sign-out or by the service.
import { ApiError } from '#/api/ApiError';
import { accountLife } from '#/api/accountLife';
import {
  deleteAccountTokens,
  readAccountEmail,
  readKeepLoggedIn,
  readRefreshToken,
  storeAccessToken,
  storeAccountEmail,
  storeKeepLoggedIn,
  storeRefreshToken,
  storeUnlisted,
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
import { Store } from '#/common/Store';
import { withTimeLimit } from '#/common/timeLimit';
import { defaultPushEnv, registerPushDevice, unregisterPushDevice } from '#/push/pushDevice';
import { isClientStationMode, loadStation } from '#/station/stationStore';
import { endTechnicianSession } from '#/station/technicianSession';
import { passedSecondFactor, spendLink } from './spentLink';

// A network that never answers must hold up neither the start, nor a sign-out, nor whoever waits for a
// refresh. The calls themselves go on.
const START_LIMIT_MS = 10_000;
const SIGN_OUT_STEP_LIMIT_MS = 5000;
const REFRESH_LIMIT_MS = 30_000;

/** Who wanted a session to end. */
type EndedBy = 'user' | 'service';

type AccountState = {
  accessToken: string | null;
  isLoading: boolean;
  isSigningOut: boolean;
  keepLoggedIn: boolean;
  /** The service ended the last session; the user did not. */
  wasThrownOut: boolean;
  /** The session is that of the last run: nobody has signed in since. */
  isRestored: boolean;
  /** The session of the last run could not be restored yet, for want of a line. */
  awaitsLine: boolean;
};

export class AccountSession {
  readonly #state = new Store<AccountState>({
    accessToken: null,
    isLoading: true,
    isSigningOut: false,
    keepLoggedIn: true,
    wasThrownOut: false,
    isRestored: false,
    awaitsLine: false,
  });
  #refreshToken: string | null = null;
  /** What the last run stored is still to be read. */
  #isUnread = false;
  /** Who wants in, by the address that was typed last; null where nobody has typed one. */
  #typedEmail: string | null = null;
  #link: { token: string; result: Promise<LoginResult>; isSettled: Promise<unknown> } | null = null;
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
      this.#isUnread = true;
      await withTimeLimit(START_LIMIT_MS, this.refreshSession);
    } catch {
      // Whatever could not be read or reached: the app starts signed out, and later refreshes try again.
    } finally {
      const awaitsLine = this.#refreshToken !== null && this.#state.get().accessToken === null;
      this.#set({ isLoading: false, awaitsLine });
    }
  }

  async #readStored(): Promise<void> {
    const life = accountLife();
    const email = await readAccountEmail();
    // It waits for its own user, or for the next start.
    if (email && this.#typedEmail && email !== this.#typedEmail) return;
    const keepLoggedIn = await readKeepLoggedIn();
    const refreshToken = keepLoggedIn ? await readRefreshToken() : null;
    if (life.aborted) return;
    this.#isUnread = false;
    this.#set({ keepLoggedIn });
    this.#refreshToken = refreshToken;
    if (!keepLoggedIn) void deleteAccountTokens();
  }

  #hold(tokens: TokenPair): void {
    this.#refreshToken = tokens.refreshToken;
    setApiToken(tokens.accessToken);
    this.#set({ accessToken: tokens.accessToken, wasThrownOut: false, awaitsLine: false });
    storeAccessToken(tokens.accessToken);
    storeRefreshToken(this.#state.get().keepLoggedIn ? tokens.refreshToken : null);
  }

  #open(tokens: TokenPair): void {
    if (isClientStationMode()) return;
    this.#endCurrent();
    storeUnlisted(false);
    storeAccountEmail(this.#typedEmail);
    this.#set({ isRestored: false });
    this.#hold(tokens);
    this.#registerPush();
  }

  /** From here on, answers that belong to the session so far change nothing. */
  #endCurrent(): void {
    this.#shareRefresh = creerVolUnique();
    this.#refreshToken = null;
    this.#isUnread = false;
    if (this.#state.get().awaitsLine) this.#set({ awaitsLine: false });
    setApiToken(null);
  }

  #registerPush(): void {
    void registerPushDevice(defaultPushEnv);
  }

  /** Forgets the session on this device, without a word to the service. */
  readonly purge = async (endedBy: EndedBy = 'user'): Promise<void> => {
    this.#endCurrent();
    const wasThrownOut = endedBy === 'service';
    this.#set({ accessToken: null, isSigningOut: false, wasThrownOut });
    await deleteAccountTokens();
  };

  /** The service says that the session has ended. It may say so twice, or because its user wished it. */
  readonly endedByService = (): Promise<void> => {
    const { isSigningOut, wasThrownOut } = this.#state.get();
    const isThrownOut = this.#refreshToken !== null && !isSigningOut;
    return this.purge(isThrownOut || wasThrownOut ? 'service' : 'user');
  };

  /** True when new tokens are in place. Concurrent callers share one refresh. One that takes too long
   * lets them go and is still waited for: the service may have spent the old token on it. */
  readonly refreshSession = (): Promise<boolean> =>
    withTimeLimit(REFRESH_LIMIT_MS, () => this.#shareRefresh(() => this.#refresh())).catch(
      () => false,
    );

  async #refresh(): Promise<boolean> {
    const life = accountLife();
    try {
      // A key store that failed at the start may have hidden a station, too.
      if ((await loadStation()).load === 'present') return false;
      if (this.#isUnread) await this.#readStored();
      const refreshToken = this.#refreshToken;
      if (!refreshToken || life.aborted || isClientStationMode()) return false;
      // A link that is being tried goes first, and where it leads in, this session stays away.
      const tokens = await apiRefreshTokens(refreshToken).finally(() => this.#link?.isSettled);
      if (life.aborted || isClientStationMode()) return false;
      const isRestored = this.#state.get().accessToken === null;
      if (isRestored) this.#set({ isRestored });
      this.#hold(tokens);
      if (isRestored) this.#registerPush();
      return true;
    } catch (error) {
      if (!life.aborted && doitPurgerLaSession(error)) await this.endedByService();
      return false;
    }
  }

  /** The refresh of the REST client: gives the new token. */
  readonly renewToken = async (): Promise<string | null> =>
    (await this.refreshSession()) ? getApiToken() : null;

  /** Opens the session that a way into the account leads to. What the user types takes the place of a
   * session that waits to be restored, and of every way tried before; a link may arrive at any time and
   * be stale, so it takes nobody's place until it is accepted. */
  async #enter(way: 'typed' | 'link', ask: () => Promise<LoginResult>): Promise<LoginResult> {
    const isSignedOut = this.#state.get().accessToken === null;
    const wasWaiting = isSignedOut && (this.#isUnread || this.#refreshToken !== null);
    if (isSignedOut && way === 'typed') this.#endCurrent();
    const life = accountLife();
    const result = await ask().catch((error: unknown) => {
      const isVerdict = error instanceof ApiError && error.status < 500;
      // Nobody was there to let anyone in, so the stored session goes on waiting.
      if (wasWaiting && !isVerdict && !life.aborted) this.#isUnread = true;
      throw error;
    });
    if (life.aborted) throw new Error('SUPERSEDED');
    if (way === 'link') this.#typedEmail = null;
    if (!('requires2fa' in result)) this.#open(result);
    else if (isSignedOut) this.#endCurrent();
    return result;
  }

  readonly login = (email: string, password: string): Promise<LoginResult> => {
    this.#typedEmail = email;
    return this.#enter('typed', () => apiLogin(email, password));
  };

  /** The same link may reach the app twice; the second time it shares the first one's answer. */
  readonly loginWithMagicLink = (token: string): Promise<LoginResult> => {
    if (this.#link?.token === token) return this.#link.result;
    const result = this.#enter('link', () => spendLink(token, () => apiVerifyMagicLink(token)));
    const isSettled = withTimeLimit(REFRESH_LIMIT_MS, () => result)
      .catch(() => undefined)
      .finally(() => {
        if (this.#link === link) this.#link = null;
      });
    const link = { token, result, isSettled };
    this.#link = link;
    return result;
  };

  readonly register = async (
    email: string,
    password: string,
    firstName?: string,
  ): Promise<void> => {
    this.#typedEmail = email;
    await this.#enter('typed', () => apiRegister(email, password, firstName));
  };

  readonly verify2fa = async (challengeToken: string, code: string): Promise<void> => {
    await this.#enter('typed', () => apiVerify2fa(challengeToken, code));
    passedSecondFactor(challengeToken);
  };

  /** The service ends a session, too, by refusing all that its user asks for. */
  readonly logout = async (endedBy: EndedBy = 'user'): Promise<void> => {
    if (isClientStationMode()) {
      return endTechnicianSession(endedBy === 'user' ? 'ended' : 'expired');
    }
    if (!this.#refreshToken || this.#state.get().isSigningOut) return;
    const life = accountLife();
    this.#set({ isSigningOut: true });
    await signOutStep(unregisterPushDevice);
    if (!life.aborted) await signOutStep(apiLogout);
    if (!life.aborted) await this.purge(endedBy);
  };

  /** Fails when the service did not end the other logins, and leaves the user signed in if they still are. */
  readonly logoutAll = async (): Promise<void> => {
    if (isClientStationMode()) return endTechnicianSession('ended');
    const life = accountLife();
    await signOutStep(unregisterPushDevice);
    if (life.aborted) throw new Error('NOT_AUTHENTICATED');
    try {
      await apiLogoutAll();
    } catch (error) {
      if (!life.aborted) this.#registerPush();
      throw error;
    }
    if (!life.aborted) await this.purge();
    // The service may send word of the end before it answers.
    else this.#set({ wasThrownOut: false });
  };

  readonly setKeepLoggedIn = (keepLoggedIn: boolean): void => {
    this.#set({ keepLoggedIn });
    storeKeepLoggedIn(keepLoggedIn);
    if (!keepLoggedIn) storeRefreshToken(null);
    else if (this.#refreshToken) storeRefreshToken(this.#refreshToken);
  };
}

/** A step that hangs doesn't keep the next one from being taken. */
function signOutStep(step: () => Promise<void>): Promise<void> {
  return withTimeLimit(SIGN_OUT_STEP_LIMIT_MS, step).catch(() => undefined);
}
