// A record is personal, or shared with an organisation: there all members read it, and owners and admins
// change it.
import { apiGetOrganizations, type OrgMembership } from '#/api/organizations';
import { useAccountRead } from './useAccountRead';

export type Organization = { id: string; name: string };

export type RecordOwners = {
  manageable: readonly Organization[];
  names: ReadonlyMap<string, string>;
};

function manageableOrgs(memberships: readonly OrgMembership[]): Organization[] {
  return memberships
    .filter(({ role }) => role === 'owner' || role === 'admin')
    .map(({ organization: { id, name } }) => ({ id, name }));
}

function orgNameById(memberships: readonly OrgMembership[]): Map<string, string> {
  return new Map(memberships.map(({ organization }) => [organization.id, organization.name]));
}

export function canManage(orgId: string | null, manageable: readonly Organization[]): boolean {
  return !orgId || manageable.some(({ id }) => id === orgId);
}

/** Until the service has told of any, the user is in no organisation. */
export function useRecordOwners(): RecordOwners {
  const memberships = useAccountRead(apiGetOrganizations, []).value;
  return { manageable: manageableOrgs(memberships), names: orgNameById(memberships) };
}
