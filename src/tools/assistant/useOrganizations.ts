// The organisations on whose account the assistant can work. They are asked for whenever the sheet
// shows, until an answer has come while it did.
import { useEffect, useState } from 'react';
import { describeAssistantError } from '#/api/assistant';
import { apiGetOrganizations, type OrgMembership } from '#/api/organizations';

/** With neither of the two, they are on their way. */
type Organizations = { list?: OrgMembership[]; error?: string };

export function useOrganizations(visible: boolean): Organizations {
  const [known, setKnown] = useState<Organizations>({});
  const isWanted = visible && !known.list;
  useEffect(() => {
    if (!isWanted) return;
    let isShown = true;
    setKnown({});
    apiGetOrganizations().then(
      (list) => isShown && setKnown({ list }),
      (failure: unknown) => isShown && setKnown({ error: describeAssistantError(failure) }),
    );
    return () => {
      isShown = false;
    };
  }, [isWanted]);
  return known;
}
