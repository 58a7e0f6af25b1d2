// Signing in to a remote computer that stands at its lock screen.
import type { TextKey } from '#/i18n/i18n';
import type { RemoteAccount } from '#/webrtc/channels/hidMessages';
import { isOffered } from '../ground/offeredAccounts';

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
