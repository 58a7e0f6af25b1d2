// The order of an account's logins: this device's, then by name, then the newest first.
import type { AuthSession } from '#/api/account';

/** The same on every device, which a language's own collation is not. */
function sortKey(label: string): string {
  return label
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase();
}

const byCodeUnits = (a: string, b: string) => Number(a > b) - Number(a < b);

export function sortSessionsForDisplay(
  logins: readonly AuthSession[],
  fallbackLabel: string,
): AuthSession[] {
  const keyOf = (login: AuthSession) => sortKey(login.deviceLabel || fallbackLabel);
  return [...logins].sort(
    (a, b) =>
      Number(b.isCurrent) - Number(a.isCurrent) ||
      byCodeUnits(keyOf(a), keyOf(b)) ||
      byCodeUnits(b.createdAt, a.createdAt),
  );
}
