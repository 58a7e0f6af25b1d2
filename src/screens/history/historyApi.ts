// What was done on machines, as the service keeps it: technicians' interventions and past sessions.
import { apiFetch } from '#/api/apiClient';
import { asId, asNumber, asObject, asRecords, asText, type JsonObject } from '#/common/json';

export type Intervention = {
  id: string;
  title: string;
  notes?: string | undefined;
  /** One of `INTERVENTION_CATEGORIES`, or any other that the service holds. */
  category: string;
  durationSeconds?: number | undefined;
  /** Null for a personal intervention. */
  organizationId: string | null;
  startedAt: string;
};

export type SessionHistoryEntry = {
  id: string;
  machineClientId: string;
  machineName: string | null;
  startedAt: string;
  endedAt: string | null;
  durationSeconds: number | null;
  reason: string | null;
  viewerEmail: string | null;
  /** "current": the address is the account's of today, not that of the session's time. */
  viewerEmailSource: string | null;
  viewerUserId: string | null;
  viewerDevice: { id: string; name: string | null; enrolled: boolean } | null;
};

type MachineHistory = { interventions: Intervention[]; sessions: SessionHistoryEntry[] };

/** The whole form, without what is empty. Whether that empties it there, the service decides. */
type InterventionFields = Pick<Intervention, 'title' | 'notes' | 'category' | 'durationSeconds'>;

function intervention(note: JsonObject, id: string): Intervention {
  return {
    id,
    title: asText(note.title) ?? '',
    // Some write them on Windows.
    notes: asText(note.notes)?.replaceAll('\r\n', '\n'),
    category: asText(note.category) ?? 'autre',
    durationSeconds: asNumber(note.durationSeconds),
    organizationId: asId(note.organizationId) || null,
    startedAt: asText(note.startedAt) ?? '',
  };
}

function session(entry: JsonObject, id: string): SessionHistoryEntry {
  const device = asObject(entry.viewerDevice);
  return {
    id,
    machineClientId: asId(entry.machineClientId) ?? '',
    machineName: asText(entry.machineName) ?? null,
    startedAt: asText(entry.startedAt) ?? '',
    endedAt: asText(entry.endedAt) ?? null,
    durationSeconds: asNumber(entry.durationSeconds) ?? null,
    reason: asText(entry.reason) ?? null,
    viewerEmail: asText(entry.viewerEmail) ?? null,
    viewerEmailSource: asText(entry.viewerEmailSource) ?? null,
    viewerUserId: asId(entry.viewerUserId) ?? null,
    viewerDevice: device
      ? {
          id: asId(device.id) ?? '',
          name: asText(device.name) ?? null,
          enrolled: device.enrolled !== false,
        }
      : null,
  };
}

const historyPath = (clientId: string) => `/machines/${encodeURIComponent(clientId)}/interventions`;
const interventionPath = (clientId: string, id: string) =>
  `${historyPath(clientId)}/${encodeURIComponent(id)}`;

export async function apiGetMachineHistory(
  clientId: string,
  signal: AbortSignal,
): Promise<MachineHistory> {
  const reply = asObject(await apiFetch(historyPath(clientId), { signal }));
  const interventions = asRecords(reply?.interventions, intervention);
  const sessions = asRecords(reply?.sessions, session);
  if (!interventions && !sessions) throw new Error('The service sent no history');
  return { interventions: interventions ?? [], sessions: sessions ?? [] };
}

export async function apiGetSessionHistory(
  signal: AbortSignal,
  limit = 200,
): Promise<SessionHistoryEntry[]> {
  const sessions = asRecords(
    await apiFetch(`/sessions/history?limit=${limit}`, { signal }),
    session,
  );
  if (!sessions) throw new Error('The service sent no list of sessions');
  return sessions;
}

export async function apiCreateIntervention(
  clientId: string,
  fields: InterventionFields & { organizationId?: string | undefined },
  signal: AbortSignal,
): Promise<void> {
  await apiFetch(historyPath(clientId), { method: 'POST', body: JSON.stringify(fields), signal });
}

export async function apiUpdateIntervention(
  clientId: string,
  id: string,
  fields: InterventionFields,
  signal: AbortSignal,
): Promise<void> {
  await apiFetch(interventionPath(clientId, id), {
    method: 'PATCH',
    body: JSON.stringify(fields),
    signal,
  });
}

export async function apiDeleteIntervention(clientId: string, id: string): Promise<void> {
  await apiFetch(interventionPath(clientId, id), { method: 'DELETE' });
}
