// How both histories put a record into words.
import { formatHistoryDate, formatTimeOfDay } from '#/i18n/dates';
import type { TextKey, TextValues } from '#/i18n/i18n';
import { isRtl } from '#/i18n/languages';
import { leftToRight } from '#/ui/rtl';
import type { SessionHistoryEntry } from './historyApi';

/** In milliseconds since the epoch; a record whose date can't be read counts as the oldest. */
export function startOf({ startedAt }: { startedAt: string }): number {
  return Date.parse(startedAt) || 0;
}

/** In groups of three, which keep their order in a right-to-left text. */
export function formatMachineId(id: string): string {
  return leftToRight(id.replace(/(\d{3})(\d{3})(\d{3})/g, '$1 $2 $3'));
}

/** "2h", "1h05", "3min07", "59s": the same in every language. */
export function formatDuration(seconds: number | null | undefined): string {
  if (seconds == null || !(seconds >= 0)) return '—';
  const whole = Math.floor(seconds);
  const minutes = Math.floor(whole / 60);
  const rest = (count: number) => (count > 0 ? String(count).padStart(2, '0') : '');
  if (minutes >= 60) return `${Math.floor(minutes / 60)}h${rest(minutes % 60)}`;
  return minutes > 0 ? `${minutes}min${rest(whole % 60)}` : `${whole}s`;
}

/** What is no date shows as it came. */
export function formatStart(start: string, language: string): string {
  return formatHistoryDate(start, language) || start;
}

export function formatSessionRange(start: string, end: string | null, language: string): string {
  const from = formatStart(start, language);
  if (!end || Number.isNaN(Date.parse(end))) return from;
  const isSameDay = new Date(start).toDateString() === new Date(end).toDateString();
  const to = (isSameDay ? formatTimeOfDay : formatHistoryDate)(end, language);
  return `${from} ${isRtl(language) ? '←' : '→'} ${to}`;
}

type Viewer = Pick<SessionHistoryEntry, 'viewerEmail' | 'viewerEmailSource' | 'viewerUserId'>;

export function sessionViewerIdentity(entry: Viewer, fallback: string) {
  const email = entry.viewerEmail?.trim();
  const userId = entry.viewerUserId?.trim();
  if (email)
    return { label: email, unresolved: false, current: entry.viewerEmailSource === 'current' };
  return { label: userId || fallback, unresolved: Boolean(userId), current: false };
}

export function sessionViewerDeviceLabel({
  viewerDevice: device,
}: Pick<SessionHistoryEntry, 'viewerDevice'>): { key: TextKey; params: TextValues } | null {
  if (!device?.id) return null;
  const id = formatMachineId(device.id);
  const name = device.name?.trim();
  if (name) return { key: 'interventions.viewerDeviceNamed', params: { name, id } };
  const key = device.enrolled ? 'viewerDeviceId' : 'viewerDeviceUnenrolled';
  return { key: `interventions.${key}`, params: { id } };
}
