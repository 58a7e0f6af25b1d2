// Searching, sorting and adding up the account's past sessions.
import type { TextKey } from '#/i18n/i18n';
import type { SessionHistoryEntry } from '../historyApi';
import { startOf } from '../historyTexts';

type Sessions = readonly SessionHistoryEntry[];

export type SortKey = 'date' | 'duration' | 'device';

const END_REASONS = new Map<string | null, TextKey>([
  ['client', 'history.reasonClient'],
  ['viewer_disconnect', 'history.reasonViewerDisconnect'],
  ['host_offline', 'history.reasonHostOffline'],
  ['access_revoked', 'history.reasonAccessRevoked'],
]);

const names = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

export function endReasonKey(reason: string | null): TextKey | undefined {
  return END_REASONS.get(reason);
}

function nomAppareil({ machineName, machineClientId }: SessionHistoryEntry): string {
  return machineName ?? machineClientId;
}

export function filterSessions(entries: Sessions, search: string): Sessions {
  const wanted = search.trim().toLowerCase();
  if (!wanted) return entries;
  return entries.filter(
    ({ machineClientId, machineName, viewerEmail }) =>
      machineClientId.includes(wanted) ||
      [machineName, viewerEmail].some((text) => text?.toLowerCase().includes(wanted)),
  );
}

export function sortSessions(entries: Sessions, key: SortKey): Sessions {
  return [...entries].sort((one, other) => {
    if (key === 'duration') return (other.durationSeconds ?? 0) - (one.durationSeconds ?? 0);
    const byName = key === 'device' ? names.compare(nomAppareil(one), nomAppareil(other)) : 0;
    return byName || startOf(other) - startOf(one);
  });
}

export function totalDurationSeconds(entries: Sessions): number {
  return entries.reduce((total, { durationSeconds }) => total + (durationSeconds ?? 0), 0);
}
