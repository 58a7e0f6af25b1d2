// Which contacts a search finds, and what the user may do with one.
import { CLIENT_ID } from '#/api/clientId';
import { canManage, type Organization } from '../shared/recordOwners';
import type { Contact } from './contactsApi';

export function isValidMachineId(text: string): boolean {
  return CLIENT_ID.test(text);
}

export function searchContacts(contacts: readonly Contact[], search: string): readonly Contact[] {
  const wanted = search.trim().toLowerCase();
  return contacts.filter(
    ({ name, machineId }) => name.toLowerCase().includes(wanted) || machineId.includes(wanted),
  );
}

export function contactRowActions(orgId: string | null, manageable: readonly Organization[]) {
  const may = canManage(orgId, manageable);
  return { edit: may, remove: may, view: !may };
}
