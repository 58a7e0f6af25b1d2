// Where the session stands, in the words that the top bar and every sheet over the picture share.
import { useTexts } from '#/i18n/i18n';
import { useSession } from '../ground/SessionContext';
import { useConnection } from './ConnectionContext';
import { sessionStatusText } from './sessionSituation';

export function useStatusText(): string {
  const t = useTexts();
  const { hostLabel } = useSession();
  const { situation, errorKey } = useConnection();
  return t(sessionStatusText(situation, errorKey), { id: hostLabel });
}
