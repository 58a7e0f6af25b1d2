// The accounts that a remote computer's sign-in screen offers.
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

export function isOffered(accounts: readonly RemoteAccount[], name: string): boolean {
  return name !== '' && accounts.some(({ username }) => username === name);
}
