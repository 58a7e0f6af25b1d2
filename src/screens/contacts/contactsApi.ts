// The address book, as the service keeps it.
import { apiFetch } from '#/api/apiClient';
import { asId, asObject, asRecords, asText } from '#/common/json';

export type Contact = {
  id: string;
  name: string;
  /** The client ID of the contact's device. */
  machineId: string;
  email?: string | undefined;
  phone?: string | undefined;
  /** Null for a personal contact. */
  organizationId: string | null;
  isFavorite: boolean;
};

/** The whole form, without what is empty. Whether that empties it there, the service decides. */
type ContactFields = Pick<Contact, 'name' | 'machineId' | 'email' | 'phone'>;

const contactPath = (id: string) => `/contacts/${encodeURIComponent(id)}`;

export async function apiGetContacts(signal: AbortSignal): Promise<Contact[]> {
  const reply = asObject(await apiFetch('/contacts?limit=100', { signal }));
  const contacts = asRecords(reply?.data, (contact, id) => ({
    id,
    name: asText(contact.name) ?? '',
    machineId: asId(contact.machineId) ?? '',
    email: asText(contact.email),
    phone: asText(contact.phone),
    organizationId: asId(contact.organizationId) || null,
    isFavorite: contact.isFavorite === true,
  }));
  if (!contacts) throw new Error('The service sent no list of contacts');
  return contacts;
}

export async function apiCreateContact(
  fields: ContactFields & { organizationId?: string | undefined },
  signal: AbortSignal,
): Promise<void> {
  await apiFetch('/contacts', { method: 'POST', body: JSON.stringify(fields), signal });
}

export async function apiUpdateContact(
  id: string,
  fields: ContactFields,
  signal: AbortSignal,
): Promise<void> {
  await apiFetch(contactPath(id), { method: 'PATCH', body: JSON.stringify(fields), signal });
}

export async function apiDeleteContact(id: string): Promise<void> {
  await apiFetch(contactPath(id), { method: 'DELETE' });
}

export async function apiToggleFavorite(id: string): Promise<void> {
  await apiFetch(`${contactPath(id)}/favorite`, { method: 'POST' });
}

/** Null makes the contact personal. */
export async function apiSetContactOrganization(
  id: string,
  organizationId: string | null,
  signal: AbortSignal,
): Promise<void> {
  const body = JSON.stringify({ organizationId });
  await apiFetch(`${contactPath(id)}/organization`, { method: 'PATCH', body, signal });
}
