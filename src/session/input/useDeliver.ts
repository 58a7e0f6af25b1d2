// Sends what a button or a line stands for as a whole, and says why when it can't leave.
import { useTexts } from '#/i18n/i18n';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { useSession } from '../ground/SessionContext';

/** Gives whether it left. */
export function useDeliver(): (inputs: readonly HidInput[]) => boolean {
  const t = useTexts();
  const { forwardHid, viewOnly, showToast } = useSession();
  return (inputs) => {
    // All of it, or none: nothing cuts the line in between.
    const hasLeft = inputs.every(forwardHid);
    if (!hasLeft) showToast(t(viewOnly ? 'session.viewOnlyActive' : 'errors.network'), 'problem');
    return hasLeft;
  };
}
