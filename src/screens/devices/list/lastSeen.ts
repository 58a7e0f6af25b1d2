// How long ago a machine was last seen.
import type { Translate } from '#/i18n/i18n';

export function formatLastSeen(lastSeenAt: string, t: Translate, now: number = Date.now()): string {
  const minutes = Math.floor((now - Date.parse(lastSeenAt)) / 60_000);
  if (minutes < 1) return t('devices.seenNow');
  if (minutes < 60) return t('devices.seenMin', { count: minutes });
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return t('devices.seenHour', { count: hours });
  return t('devices.seenDay', { count: Math.floor(hours / 24) });
}
