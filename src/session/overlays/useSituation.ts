// Where the session stands for whoever looks at it. A host that ends it says so before its line goes:
// from then on it is over, whatever the line still pretends.
import { useConnection } from '../core/ConnectionContext';
import type { SessionSituation } from '../rules/sessionSituation';

export function useSituation(): SessionSituation {
  const { situation, errorKey } = useConnection();
  return errorKey ? 'failed' : situation;
}
