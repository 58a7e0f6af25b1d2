// A contact on its way into the form, and from there to the service.
import { UnsentDrafts } from '../shared/UnsentDrafts';
import type { Change } from '../shared/useLoadedList';
import {
  apiCreateContact,
  apiSetContactOrganization,
  apiUpdateContact,
  type Contact,
} from './contactsApi';

export type ContactForm = {
  editing: 'new' | Contact;
  name: string;
  machineId: string;
  email: string;
  phone: string;
  /** Empty for a personal contact. */
  orgId: string;
  /** A save failed, after which nobody here knows whom the contact is shared with. */
  isOwnerUnsure: boolean;
  readOnly: boolean;
  listedBefore: readonly string[] | null;
};

export const unsentContacts = new UnsentDrafts<ContactForm>();

export const NEW_CONTACT: ContactForm = {
  editing: 'new',
  name: '',
  machineId: '',
  email: '',
  phone: '',
  orgId: '',
  isOwnerUnsure: false,
  readOnly: false,
  listedBefore: null,
};

export function formOfContact(contact: Contact, readOnly: boolean): ContactForm {
  const { name, machineId, email = '', phone = '', organizationId } = contact;
  const orgId = organizationId ?? '';
  return { ...NEW_CONTACT, editing: contact, name, machineId, email, phone, orgId, readOnly };
}

function fieldsOf({ name, machineId, email, phone }: ContactForm) {
  return {
    name: name.trim(),
    machineId,
    email: email.trim() || undefined,
    phone: phone.trim() || undefined,
  };
}

export async function saveContact(form: ContactForm, signal: AbortSignal): Promise<void> {
  const { editing, orgId } = form;
  const fields = fieldsOf(form);
  if (editing === 'new')
    return apiCreateContact({ ...fields, organizationId: orgId || undefined }, signal);
  await apiUpdateContact(editing.id, fields, signal);
  const target = orgId || null;
  if (form.isOwnerUnsure || target !== editing.organizationId)
    await apiSetContactOrganization(editing.id, target, signal);
}

export function withSavedContact(form: ContactForm): Change<Contact> {
  const id = form.editing === 'new' ? null : form.editing.id;
  const saved = { ...fieldsOf(form), organizationId: form.orgId || null };
  return (contacts) => contacts.map((one) => (one.id === id ? { ...one, ...saved } : one));
}
