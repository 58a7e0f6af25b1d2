// The organisation that writes a session's summary; null when the user belongs to none that may.
import { useEffect, useState } from 'react';
import { apiGetOrganizations, isSummaryEligible } from '#/api/organizations';

export function useSummaryOrganization(): string | null {
  const [organizationId, setOrganizationId] = useState<string | null>(null);
  useEffect(() => {
    let isShown = true;
    apiGetOrganizations()
      .then((memberships) => {
        const found = memberships.find(isSummaryEligible);
        if (isShown && found) setOrganizationId(found.organization.id);
      })
      .catch(() => undefined);
    return () => {
      isShown = false;
    };
  }, []);
  return organizationId;
}
