// One machine's interventions and sessions as a single line of time, and the words that go with it.
import type { MachineRecord } from '#/api/machines';
import type { TextKey } from '#/i18n/i18n';
import type { Intervention, SessionHistoryEntry } from '../historyApi';
import { formatMachineId, startOf } from '../historyTexts';

export type TimelineItem = { id: string; at: number } & (
  | { kind: 'intervention'; data: Intervention }
  | { kind: 'session'; data: SessionHistoryEntry }
);

/** As the service knows them, in the order in which they are offered. */
export const INTERVENTION_CATEGORIES: readonly { value: string; label: TextKey }[] = [
  { value: 'incident', label: 'interventions.catIncident' },
  { value: 'maintenance', label: 'interventions.catMaintenance' },
  { value: 'install', label: 'interventions.catInstall' },
  { value: 'autre', label: 'interventions.catAutre' },
];

export function categoryLabel(category: string): TextKey {
  const known = INTERVENTION_CATEGORIES.find(({ value }) => value === category);
  return known?.label ?? 'interventions.catAutre';
}

/** Newest first. The sort is stable: at the same instant an intervention stands above a session. */
export function buildTimeline(
  interventions: readonly Intervention[],
  sessions: readonly SessionHistoryEntry[],
): TimelineItem[] {
  const place = <Data extends Intervention | SessionHistoryEntry>(data: Data) => ({
    id: data.id,
    at: startOf(data),
    data,
  });
  return [
    ...interventions.map((data): TimelineItem => ({ kind: 'intervention', ...place(data) })),
    ...sessions.map((data): TimelineItem => ({ kind: 'session', ...place(data) })),
  ].sort((one, other) => other.at - one.at);
}

type Named = Pick<MachineRecord, 'clientId' | 'name' | 'hostname'>;

export function deviceHeading(machines: readonly Named[], clientId: string): string {
  const machine = machines.find((candidate) => candidate.clientId === clientId);
  const label = (machine?.name ?? machine?.hostname ?? '').trim();
  const id = formatMachineId(clientId);
  return label ? `${label} · ${id}` : id;
}
