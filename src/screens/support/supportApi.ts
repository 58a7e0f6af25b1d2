// The service's support assistant. It remembers nothing: each question brings the recent talk along.
import { ApiError } from '#/api/ApiError';
import { apiFetch } from '#/api/apiClient';
import { asObject, asText } from '#/common/json';
import type { TextKey } from '#/i18n/i18n';

export type SupportChatMessage = { role: 'user' | 'assistant'; content: string };

const SUPPORT_MAX_HISTORY = 20;

const ERROR_KEYS = {
  UNAUTHENTICATED: 'support.errorUnauthenticated',
  QUOTA_EXCEEDED: 'support.errorQuota',
  NETWORK: 'support.errorNetwork',
  UNKNOWN: 'support.errorUnknown',
} as const;

type SupportErrorCode = keyof typeof ERROR_KEYS;

export class SupportApiError extends Error {
  override readonly name = 'SupportApiError';
  readonly code: SupportErrorCode;

  constructor(code: SupportErrorCode) {
    super(code);
    this.code = code;
  }
}

export function supportErrorKey(code: SupportErrorCode): TextKey {
  return ERROR_KEYS[code];
}

export function boundHistory<Message>(
  messages: readonly Message[],
  most = SUPPORT_MAX_HISTORY,
): Message[] {
  return messages.slice(Math.max(0, messages.length - most));
}

function codeOf(error: unknown): SupportErrorCode {
  // A token that could not be renewed just now is no expired session.
  if (!(error instanceof ApiError) || error.renewal === 'transient') return 'NETWORK';
  if (error.status === 401 || error.status === 403) return 'UNAUTHENTICATED';
  return error.status === 429 ? 'QUOTA_EXCEEDED' : 'UNKNOWN';
}

/** Fails with `SupportApiError` only. */
export async function chatSupport(
  talk: readonly SupportChatMessage[],
): Promise<{ answer: string }> {
  const body = JSON.stringify({ messages: talk.map(({ role, content }) => ({ role, content })) });
  const reply = await apiFetch('/support/chat', { method: 'POST', body }).catch(
    (error: unknown) => {
      throw new SupportApiError(codeOf(error));
    },
  );
  const answer = asText(asObject(reply)?.answer);
  if (!answer?.trim()) throw new SupportApiError('UNKNOWN');
  return { answer };
}
