// The organisation that writes a session's summary; null when the user belongs to none that may.
import { useEffect, useState } from 'react';
import { apiGetOrganizations, isSummaryEligible, type OrgMembership } from '#/api/organizations';

export type SummaryWriter = Pick<OrgMembership['organization'], 'id' | 'name'>;

export function useSummaryOrganization(): SummaryWriter | null {
  const [writer, setWriter] = useState<SummaryWriter | null>(null);
  useEffect(() => {
    let isShown = true;
    apiGetOrganizations()
      .then((memberships) => {
        const found = memberships.find(isSummaryEligible);
        if (isShown && found) setWriter(found.organization);
      })
      .catch(() => undefined);
    return () => {
      isShown = false;
    };
  }, []);
  return writer;
}
