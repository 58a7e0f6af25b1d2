// The organisation that writes a session's summary; null when the user belongs to none that may.
import { useEffect, useState } from 'react';
import { apiGetOrganizations, isSummaryEligible, type OrgMembership } from '#/api/organizations';
import { Timer } from '#/common/Timer';

/** A session may begin on a line that carries little else yet. */
const ASK_AGAIN_MS = 20_000;

export type SummaryWriter = Pick<OrgMembership['organization'], 'id' | 'name'>;

export function useSummaryOrganization(): SummaryWriter | null {
  const [writer, setWriter] = useState<SummaryWriter | null>(null);
  useEffect(() => {
    let isShown = true;
    const again = new Timer();
    const ask = () =>
      void apiGetOrganizations().then(
        (memberships) => {
          const found = memberships.find(isSummaryEligible);
          if (isShown && found) setWriter(found.organization);
        },
        () => isShown && again.start(ASK_AGAIN_MS, ask),
      );
    ask();
    return () => {
      isShown = false;
      again.stop();
    };
  }, []);
  return writer;
}
