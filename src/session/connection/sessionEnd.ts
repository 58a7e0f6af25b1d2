// Why a session failed or ended, and how the screen says so.
import type { TextKey } from '#/i18n/i18n';

/** The text that explains a failure or an end. */
export type SessionErrorKey = Extract<TextKey, `errors.${string}`>;

/** "ended" is the other side's wish, "failed" nobody's. */
type SessionEndKind = 'ended' | 'failed';

// The messages come from the platform and its network stack; the first match wins.
const ERROR_SIGNS: [signs: RegExp, key: SessionErrorKey][] = [
  [/401|unauthorized|403/, 'errors.sessionExpired'],
  [/turn|ice|stun/, 'errors.p2p'],
  [/refused/, 'errors.hostNotFound'],
  [/timeout|timed out/, 'errors.timeout'],
  [/network|fetch/, 'errors.network'],
];

export function classifyConnectionError(error: unknown): SessionErrorKey {
  const message = error instanceof Error ? error.message.toLowerCase() : '';
  return ERROR_SIGNS.find(([signs]) => signs.test(message))?.[1] ?? 'errors.failed';
}

/** The phone's user said no, or nothing in time. */
export function refusalMessageKey(reason: 'declined' | 'timeout'): SessionErrorKey {
  return reason === 'timeout' ? 'errors.connectionExpired' : 'errors.connectionRefused';
}

export function sharingStoppedMessageKey(isCamera: boolean): SessionErrorKey {
  return isCamera ? 'errors.hostSharingStoppedCamera' : 'errors.hostSharingStopped';
}

export function sessionEndKind(errorKey: SessionErrorKey | null): SessionEndKind {
  switch (errorKey) {
    case 'errors.endedByHost':
    case 'errors.hostSharingStopped':
    case 'errors.hostSharingStoppedCamera':
    case 'errors.accessRevoked':
    case 'errors.guestEnded':
      return 'ended';
    default:
      return 'failed';
  }
}

export function sessionEndStatusLabel(errorKey: SessionErrorKey | null): TextKey {
  return sessionEndKind(errorKey) === 'ended' ? 'session.ended' : 'session.failed';
}

export function sessionEndTitle(errorKey: SessionErrorKey | null): TextKey {
  switch (errorKey) {
    case 'errors.accessRevoked':
      return 'session.accessRevokedTitle';
    case 'errors.endedByHost':
    case 'errors.hostSharingStopped':
    case 'errors.hostSharingStoppedCamera':
      return 'session.endedByHostTitle';
    case 'errors.guestEnded':
      return 'session.guestEndedTitle';
    case 'errors.emailNotVerified':
      return 'session.emailNotVerifiedTitle';
    case 'errors.solicitationRateLimited':
      return 'session.solicitationLimitedTitle';
    default:
      return 'session.failedTitle';
  }
}
