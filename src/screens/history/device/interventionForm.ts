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
  /** The seconds that were stored, until the user changes the minutes that stand for them. */
  storedSeconds: number | undefined;
  /** Empty for a personal intervention. */
  orgId: string;
};

export const unsentInterventions = new UnsentDrafts<InterventionForm>();

export const NEW_INTERVENTION: InterventionForm = {
  editing: 'new',
  title: '',
  notes: '',
  category: 'autre',
  durationMin: '',
  storedSeconds: undefined,
  orgId: '',
};

export function formOfIntervention(intervention: Intervention): InterventionForm {
  const { title, notes = '', category, durationSeconds, organizationId } = intervention;
  return {
    editing: intervention,
    title,
    notes,
    category,
    durationMin: durationSeconds === undefined ? '' : String(Math.round(durationSeconds / 60)),
    storedSeconds: durationSeconds,
    orgId: organizationId ?? '',
  };
}

/** What becomes of the form when this is typed into its duration. */
export function typeDuration(text: string, before: InterventionForm): Partial<InterventionForm> {
  const durationMin = text.replace(/\D/g, '').slice(0, 5);
  return durationMin === before.durationMin ? {} : { durationMin, storedSeconds: undefined };
}

function fieldsOf(form: InterventionForm) {
  return {
    title: form.title.trim(),
    notes: form.notes.trim() || undefined,
    category: form.category,
    durationSeconds: form.storedSeconds ?? (Number(form.durationMin) * 60 || undefined),
  };
}

export function saveIntervention(
  clientId: string,
  form: InterventionForm,
  signal: AbortSignal,
): Promise<void> {
  const fields = fieldsOf(form);
  return form.editing === 'new'
    ? apiCreateIntervention(
        clientId,
        { ...fields, organizationId: form.orgId || undefined },
        signal,
      )
    : apiUpdateIntervention(clientId, form.editing.id, fields, signal);
}

export function withSavedIntervention(form: InterventionForm): Change<TimelineItem> {
  const id = form.editing === 'new' ? null : form.editing.id;
  return (items) =>
    items.map((item) =>
      item.kind === 'intervention' && item.id === id
        ? { ...item, data: { ...item.data, ...fieldsOf(form) } }
        : item,
    );
}
