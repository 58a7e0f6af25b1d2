// Sends what a button or a line stands for as a whole, and says why when it can't leave.
import { useTexts } from '#/i18n/i18n';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { onlyWatches } from '../ground/obstacles';
import { useSession } from '../ground/SessionContext';

/** Gives whether it left. */
export function useDeliver(): (inputs: readonly HidInput[]) => boolean {
  const t = useTexts();
  const { forwardHid, obstacle, showToast } = useSession();
  return (inputs) => {
    // All of it, or none: nothing cuts the line in between.
    const hasLeft = inputs.every(forwardHid);
    const why = onlyWatches(obstacle) ? 'session.viewOnlyActive' : 'errors.network';
    if (!hasLeft) showToast(t(why), 'problem');
    return hasLeft;
  };
}
