// A contact on its way into the form, and from there to the service.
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
  readOnly: boolean;
};

export const NEW_CONTACT: ContactForm = {
  editing: 'new',
  name: '',
  machineId: '',
  email: '',
  phone: '',
  orgId: '',
  readOnly: false,
};

export function formOfContact(contact: Contact, readOnly: boolean): ContactForm {
  const { name, machineId, email = '', phone = '', organizationId } = contact;
  return { editing: contact, name, machineId, email, phone, orgId: organizationId ?? '', readOnly };
}

export async function saveContact({ editing, orgId, ...form }: ContactForm): Promise<void> {
  const fields = {
    name: form.name.trim(),
    machineId: form.machineId,
    email: form.email.trim() || undefined,
    phone: form.phone.trim() || undefined,
  };
  if (editing === 'new') return apiCreateContact({ ...fields, organizationId: orgId || undefined });
  await apiUpdateContact(editing.id, fields);
  const target = orgId || null;
  if (target !== editing.organizationId) await apiSetContactOrganization(editing.id, target);
}
