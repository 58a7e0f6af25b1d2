// The account's tokens, and what holds for as long as they do, in secure storage. Whoever writes or
// deletes them does it here, one after the other, so that a late write never outlives a sign-out.
import { TaskChain } from '#/common/TaskChain';
import { deleteSecure, readSecure, writeSecure } from '#/platform/storage/secureStorage';

const ACCESS_TOKEN_KEY = 'zqr_access_token';
const REFRESH_TOKEN_KEY = 'zqr_refresh_token';
const EMAIL_KEY = 'zqr_account_email';
const KEEP_LOGGED_IN_KEY = 'zqr_keep_logged_in';
const UNLISTED_KEY = 'zqr_device_unlisted';

/** They must not survive on a client station. */
const ACCOUNT_TOKEN_KEYS = [ACCESS_TOKEN_KEY, REFRESH_TOKEN_KEY, EMAIL_KEY] as const;

const turns = new TaskChain();

function write(key: string, value: string): void {
  void turns.run(() => writeSecure(key, value)).catch(() => undefined);
}

function forget(key: string): Promise<void> {
  return turns.run(() => deleteSecure(key)).catch(() => undefined);
}

export function storeAccessToken(token: string): void {
  write(ACCESS_TOKEN_KEY, token);
}

/** Stores the token that restores the session at the next start; null forgets it. */
export function storeRefreshToken(token: string | null): void {
  if (token === null) void forget(REFRESH_TOKEN_KEY);
  else write(REFRESH_TOKEN_KEY, token);
}

// Android's key store fails now and then; the second read usually works.
function read(key: string): Promise<string | null> {
  return turns.run(() => readSecure(key).catch(() => readSecure(key)));
}

export function readRefreshToken(): Promise<string | null> {
  return read(REFRESH_TOKEN_KEY);
}

/** The address with which the stored session was opened; null for one that came by a link. */
export function storeAccountEmail(email: string | null): void {
  if (email === null) void forget(EMAIL_KEY);
  else write(EMAIL_KEY, email);
}

export function readAccountEmail(): Promise<string | null> {
  return read(EMAIL_KEY);
}

export async function readKeepLoggedIn(): Promise<boolean> {
  return ((await read(KEEP_LOGGED_IN_KEY)) ?? '1') === '1';
}

export function storeKeepLoggedIn(keep: boolean): void {
  write(KEEP_LOGGED_IN_KEY, keep ? '1' : '0');
}

/** Whether the user took this device off the account's list. */
export async function readUnlisted(): Promise<boolean> {
  return (await read(UNLISTED_KEY)) === '1';
}

export function storeUnlisted(unlisted: boolean): void {
  if (unlisted) write(UNLISTED_KEY, '1');
  else void forget(UNLISTED_KEY);
}

export async function deleteAccountTokens(): Promise<void> {
  await Promise.all(ACCOUNT_TOKEN_KEYS.map(forget));
}
