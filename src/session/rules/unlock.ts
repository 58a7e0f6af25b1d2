// Signing in to a remote computer that stands at its lock screen.
import type { TextKey } from '#/i18n/i18n';
import type { RemoteAccount } from '#/webrtc/channels/hidMessages';

/** Keeps the user's choice while it is still offered, else takes the host's, else none: "". */
export function initialAccountSelection(
  accounts: readonly RemoteAccount[],
  preselect: string | undefined,
  current: string,
): string {
  if (isOffered(accounts, current)) return current;
  return preselect !== undefined && isOffered(accounts, preselect) ? preselect : '';
}

export function canSubmitUnlock(
  password: string,
  accounts: readonly RemoteAccount[],
  selected: string,
): boolean {
  return password !== '' && (accounts.length === 0 || isOffered(accounts, selected));
}

export function unlockErrorKey(reason: string | undefined): TextKey {
  switch (reason) {
    case 'password_expired':
      return 'unlock.errorExpired';
    case 'account_locked':
      return 'unlock.errorLocked';
    default:
      return 'unlock.errorWrong';
  }
}

function isOffered(accounts: readonly RemoteAccount[], name: string): boolean {
  return name !== '' && accounts.some(({ username }) => username === name);
}
