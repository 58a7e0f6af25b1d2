// Sends what a button or a line stands for as a whole, and says why when it can't leave.
import { useTexts } from '#/i18n/i18n';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { isOnlySeen, useHostFacts } from '../ground/HostFacts';
import { useSession } from '../ground/SessionContext';

/** Gives whether it left. */
export function useDeliver(): (inputs: readonly HidInput[]) => boolean {
  const t = useTexts();
  const { forwardHid, viewOnly, showToast } = useSession();
  const facts = useHostFacts();
  return (inputs) => {
    // All of it, or none: nothing cuts the line in between.
    const hasLeft = inputs.every(forwardHid);
    const onlyWatches = viewOnly || isOnlySeen(facts);
    if (!hasLeft)
      showToast(t(onlyWatches ? 'session.viewOnlyActive' : 'errors.network'), 'problem');
    return hasLeft;
  };
}
