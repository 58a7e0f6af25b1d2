// An intervention on its way into the form, and from there to the service.
import { type Form, UnsentEdits } from '../../shared/UnsentEdits';
import type { Change } from '../../shared/useLoadedList';
import type { RecordService } from '../../shared/useRecords';
import {
  apiCreateIntervention,
  apiGetMachineHistory,
  apiUpdateIntervention,
  type Intervention,
} from '../historyApi';
import { bothNotes } from './bothNotes';
import { buildTimeline, type TimelineItem } from './timeline';

export const NOTES_MAX_LENGTH = 2000;

export type InterventionFields = {
  title: string;
  notes: string;
  category: string;
  /** Whole minutes; empty for no duration. */
  durationMin: string;
  /** Empty for a personal intervention. */
  orgId: string;
};

type InterventionForm = Form<Intervention, InterventionFields>;

const unsent = new UnsentEdits<Intervention, InterventionFields>();

export const NEW_INTERVENTION: InterventionForm = {
  record: null,
  fields: { title: '', notes: '', category: 'autre', durationMin: '', orgId: '' },
};

type Written = Omit<Intervention, 'id' | 'startedAt'>;

function minutesOf(seconds: number | undefined): string {
  return seconds === undefined ? '' : String(Math.round(seconds / 60));
}

function fieldsOf({ title, notes = '', category, durationSeconds, organizationId }: Written) {
  const durationMin = minutesOf(durationSeconds);
  return { title, notes, category, durationMin, orgId: organizationId ?? '' };
}

export function formOfIntervention(intervention: Intervention): InterventionForm {
  return { record: intervention, fields: fieldsOf(intervention) };
}

function writtenBy({ record, fields }: InterventionForm): Written {
  const { title, notes, category, durationMin, orgId } = fields;
  const stored = record?.durationSeconds;
  return {
    title: title.trim(),
    notes: notes.trim() || undefined,
    category,
    // The stored seconds stay as they are until the user changes the minutes that stand for them.
    durationSeconds:
      durationMin === minutesOf(stored) ? stored : Number(durationMin) * 60 || undefined,
    organizationId: orgId || null,
  };
}

function save(clientId: string, form: InterventionForm, signal: AbortSignal): Promise<void> {
  const { organizationId, ...fields } = writtenBy(form);
  if (form.record) return apiUpdateIntervention(clientId, form.record.id, fields, signal);
  const created = { ...fields, organizationId: organizationId ?? undefined };
  return apiCreateIntervention(clientId, created, signal);
}

function withSavedIntervention(form: InterventionForm): Change<TimelineItem> {
  const saved = writtenBy(form);
  return (items) =>
    items.map((item) =>
      item.kind === 'intervention' && item.id === form.record?.id
        ? { ...item, data: { ...item.data, ...saved } }
        : item,
    );
}

/** The interventions on one machine, among its sessions. */
export function interventionsOn(
  clientId: string,
): RecordService<TimelineItem, Intervention, InterventionFields> {
  return {
    read: async (signal) => {
      const { interventions, sessions } = await apiGetMachineHistory(clientId, signal);
      return buildTimeline(interventions, sessions);
    },
    formOf: (item) => (item.kind === 'intervention' ? formOfIntervention(item.data) : null),
    asStored: (form) => fieldsOf(writtenBy(form)),
    write: (form, signal) => save(clientId, form, signal),
    written: withSavedIntervention,
    unsent,
    rules: { merges: { notes: bothNotes }, lasting: 'orgId' },
    fits: ({ notes }) => notes.length <= NOTES_MAX_LENGTH,
    place: clientId,
  };
}
