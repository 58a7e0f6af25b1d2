// An intervention on its way into the form, and from there to the service.
import { UnsentDrafts } from '../../shared/UnsentDrafts';
import type { Change } from '../../shared/useLoadedList';
import { apiCreateIntervention, apiUpdateIntervention, type Intervention } from '../historyApi';
import type { TimelineItem } from './timeline';

export type InterventionForm = {
  editing: 'new' | Intervention;
  title: string;
  notes: string;
  category: string;
  /** Whole minutes; empty for no duration. */
  durationMin: string;
  /** Empty for a personal intervention. */
  orgId: string;
  listedBefore: readonly string[] | null;
};

export const unsentInterventions = new UnsentDrafts<InterventionForm>();

export const NEW_INTERVENTION: InterventionForm = {
  editing: 'new',
  title: '',
  notes: '',
  category: 'autre',
  durationMin: '',
  orgId: '',
  listedBefore: null,
};

function minutesOf(seconds: number | undefined): string {
  return seconds === undefined ? '' : String(Math.round(seconds / 60));
}

export function formOfIntervention(intervention: Intervention): InterventionForm {
  const { title, notes = '', category, durationSeconds, organizationId } = intervention;
  return {
    editing: intervention,
    title,
    notes,
    category,
    durationMin: minutesOf(durationSeconds),
    orgId: organizationId ?? '',
    listedBefore: null,
  };
}

/** The stored seconds stay as they are until the user changes the minutes that stand for them. */
function secondsOf({ editing, durationMin }: InterventionForm): number | undefined {
  const stored = editing === 'new' ? undefined : editing.durationSeconds;
  return durationMin === minutesOf(stored) ? stored : Number(durationMin) * 60 || undefined;
}

function fieldsOf(form: InterventionForm) {
  return {
    title: form.title.trim(),
    notes: form.notes.trim() || undefined,
    category: form.category,
    durationSeconds: secondsOf(form),
  };
}

export function saveIntervention(
  clientId: string,
  form: InterventionForm,
  signal: AbortSignal,
): Promise<void> {
  const { editing, orgId } = form;
  const fields = fieldsOf(form);
  // The service never changes whom one is shared with, so another choice makes another one.
  return editing === 'new' || orgId !== (editing.organizationId ?? '')
    ? apiCreateIntervention(clientId, { ...fields, organizationId: orgId || undefined }, signal)
    : apiUpdateIntervention(clientId, editing.id, fields, signal);
}

/** Notes are written by several people, and nobody keeps another copy of theirs. */
export function keepBothNotes(
  theirs: InterventionForm,
  { notes }: InterventionForm,
  sent: InterventionForm | null,
): Partial<InterventionForm> {
  if (notes.includes(theirs.notes) || theirs.notes === sent?.notes.trim()) return {};
  // The lines with which both begin or end stood there before.
  const their = theirs.notes.split('\n');
  const own = notes.split('\n');
  const first = own.findIndex((line, at) => line !== their[at]);
  const last = own.findLastIndex((line, at) => line !== their[at + their.length - own.length]);
  const added = first < 0 ? [] : own.slice(first, last + 1);
  return { notes: [...their, ...added].join('\n') };
}

export function withSavedIntervention(form: InterventionForm): Change<TimelineItem> {
  const id = form.editing === 'new' ? null : form.editing.id;
  const saved = { ...fieldsOf(form), organizationId: form.orgId || null };
  return (items) =>
    items.map((item) =>
      item.kind === 'intervention' && item.id === id
        ? { ...item, data: { ...item.data, ...saved } }
        : item,
    );
}
