// A contact on its way into the form, and from there to the service.
import { type Fields, type Form, UnsentEdits } from '../shared/UnsentEdits';
import type { Change } from '../shared/useLoadedList';
import type { RecordService } from '../shared/useRecords';
import {
  apiCreateContact,
  apiGetContacts,
  apiSetContactOrganization,
  apiUpdateContact,
  type Contact,
} from './contactsApi';

export type ContactFields = {
  name: string;
  machineId: string;
  email: string;
  phone: string;
  /** Empty for a personal contact. */
  orgId: string;
};

type ContactForm = Form<Contact, ContactFields>;

export const NEW_CONTACT: ContactForm = {
  record: null,
  fields: { name: '', machineId: '', email: '', phone: '', orgId: '' },
};

type Written = Omit<Contact, 'id' | 'isFavorite'>;

function fieldsOf({ name, machineId, email = '', phone = '', organizationId }: Written) {
  return { name, machineId, email, phone, orgId: organizationId ?? '' };
}

export function formOfContact(contact: Contact): ContactForm {
  return { record: contact, fields: fieldsOf(contact) };
}

function writtenBy({ fields: { name, machineId, email, phone, orgId } }: ContactForm): Written {
  return {
    name: name.trim(),
    machineId,
    email: email.trim() || undefined,
    phone: phone.trim() || undefined,
    organizationId: orgId || null,
  };
}

async function save(
  form: ContactForm,
  signal: AbortSignal,
  earlier: readonly Fields[],
): Promise<void> {
  const { record } = form;
  const { organizationId, ...fields } = writtenBy(form);
  if (!record) {
    return apiCreateContact({ ...fields, organizationId: organizationId ?? undefined }, signal);
  }
  await apiUpdateContact(record.id, fields, signal);
  // Once another choice may have arrived, nobody here knows whom the contact is shared with.
  const isUnsure = earlier.some(({ orgId }) => orgId !== undefined);
  if (isUnsure || organizationId !== record.organizationId)
    await apiSetContactOrganization(record.id, organizationId, signal);
}

function withSavedContact(form: ContactForm): Change<Contact> {
  const saved = writtenBy(form);
  return (contacts) =>
    contacts.map((one) => (one.id === form.record?.id ? { ...one, ...saved } : one));
}

export const CONTACTS: RecordService<Contact, Contact, ContactFields> = {
  read: apiGetContacts,
  formOf: formOfContact,
  asStored: (form) => fieldsOf(writtenBy(form)),
  write: save,
  written: withSavedContact,
  unsent: new UnsentEdits(),
};
