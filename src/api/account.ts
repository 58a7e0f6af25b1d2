// The signed-in user's account: password, e-mail address, logins, deletion.
import { asBoolean, asId, asList, asObject, asText } from '#/common/json';
import { ApiError } from './ApiError';
import { apiFetch } from './apiClient';
import { currentUiLocale } from './uiLocale';

export type AccountRecord = {
  email: string;
  emailVerified: boolean;
  hasPassword: boolean;
  /** When the account will be deleted, once that has been asked for. */
  deleteAfter: string | null;
  watermarkRequired: boolean;
};

export type AuthSession = {
  id: string;
  deviceLabel?: string;
  isCurrent: boolean;
  createdAt: string;
  lastUsedAt?: string;
};

type ChangePasswordCode =
  | 'WRONG_CURRENT'
  | 'RATE_LIMITED'
  | 'NO_PASSWORD_SET'
  | 'SAME_PASSWORD'
  | 'WEAK_PASSWORD'
  | 'UNKNOWN';

type EmailChangeCode =
  'WRONG_PASSWORD' | 'EMAIL_TAKEN' | 'RATE_LIMITED' | 'NO_PASSWORD_SET' | 'SAME_EMAIL' | 'UNKNOWN';

function post(path: string, body?: object): Promise<unknown> {
  return apiFetch(path, { method: 'POST', ...(body && { body: JSON.stringify(body) }) });
}

/** The code that a refusal stands for: by its status, or for a 400 by the word in its body. */
function refusalCode<Code extends string>(
  error: unknown,
  byStatus: Record<number, Code>,
  inBody: readonly Code[],
): Code | 'UNKNOWN' {
  if (!(error instanceof ApiError)) return 'UNKNOWN';
  // The password was never looked at when the token could not be renewed.
  if (error.status === 401 && error.renewal === 'transient') return 'UNKNOWN';
  const named = error.status === 400 ? inBody.find((code) => error.message.includes(code)) : null;
  return byStatus[error.status] ?? named ?? 'UNKNOWN';
}

/** Fails with an error whose message is a `ChangePasswordCode`. */
export async function apiChangePassword(
  currentPassword: string,
  newPassword: string,
  keepOtherSessions = false,
): Promise<void> {
  try {
    await post('/auth/password', { currentPassword, newPassword, keepOtherSessions });
  } catch (error) {
    const code: ChangePasswordCode = refusalCode<ChangePasswordCode>(
      error,
      { 401: 'WRONG_CURRENT', 429: 'RATE_LIMITED' },
      ['NO_PASSWORD_SET', 'SAME_PASSWORD', 'WEAK_PASSWORD'],
    );
    throw new Error(code);
  }
}

/** Fails with an error whose message is an `EmailChangeCode`. */
export async function apiRequestEmailChange(
  newEmail: string,
  currentPassword: string,
  locale: string,
): Promise<void> {
  try {
    await post('/auth/email-change', { newEmail, currentPassword, locale });
  } catch (error) {
    const code: EmailChangeCode = refusalCode<EmailChangeCode>(
      error,
      { 401: 'WRONG_PASSWORD', 409: 'EMAIL_TAKEN', 429: 'RATE_LIMITED' },
      ['NO_PASSWORD_SET', 'SAME_EMAIL'],
    );
    throw new Error(code);
  }
}

export async function apiResendEmailVerification(
  locale: string | null = currentUiLocale(),
): Promise<void> {
  await post('/auth/verify-email/resend', locale ? { locale } : {});
}

export async function apiGetMe(): Promise<AccountRecord> {
  const account = asObject(await apiFetch('/auth/me')) ?? {};
  return {
    email: asText(account.email) ?? '',
    emailVerified: asBoolean(account.emailVerified) ?? true,
    hasPassword: asBoolean(account.hasPassword) ?? true,
    deleteAfter: asText(account.deleteAfter) ?? null,
    watermarkRequired: account.watermarkRequired === true,
  };
}

/** Gives the time after which the account will be deleted. */
export async function apiRequestAccountDeletion(
  proof: ({ password: string } | { keyword: string }) & { locale: string },
): Promise<{ deleteAfter: string | null }> {
  const reply = asObject(await post('/users/me/delete-request', proof));
  return { deleteAfter: asText(reply?.deleteAfter) ?? null };
}

export async function apiCancelAccountDeletion(): Promise<void> {
  await post('/users/me/delete-cancel');
}

export async function apiListSessions(): Promise<AuthSession[]> {
  const logins = asList(await apiFetch('/auth/sessions'));
  if (!logins) throw new Error('The service sent no list of logins');
  return logins.flatMap((entry) => {
    const login = asObject(entry) ?? {};
    const id = asId(login.id);
    if (!id) return [];
    const deviceLabel = asText(login.deviceLabel);
    const lastUsedAt = asText(login.lastUsedAt);
    return {
      id,
      isCurrent: login.isCurrent === true,
      createdAt: asText(login.createdAt) ?? '',
      ...(deviceLabel !== undefined && { deviceLabel }),
      ...(lastUsedAt && { lastUsedAt }),
    };
  });
}

export async function apiRevokeSession(id: string): Promise<void> {
  await apiFetch(`/auth/sessions/${encodeURIComponent(id)}`, { method: 'DELETE' });
}
