// What the bars' buttons start and the banners tell.
import { createContext, useContext } from 'react';
import type { BlackScreen } from '../blackScreen/useBlackScreen';
import type { Microphone } from '../microphone/useMicrophone';
import type { Reboot } from '../reboot/useReboot';
import type { Recorder } from '../recording/useRecorder';
import type { PreloginGuard } from '../unlock/usePreloginGuard';
import type { Unlock } from '../unlock/useUnlock';
import type { SummaryWriter } from './useSummaryOrganization';

export type Duties = {
  microphone: Microphone;
  blackScreen: BlackScreen;
  recorder: Recorder;
  reboot: Reboot;
  unlock: Unlock;
  guard: PreloginGuard;
  /** The organisation that writes the session's summary unless another is chosen, when there is one that may. */
  summaryWriter: SummaryWriter | null;
};

export const DutiesContext = createContext<Duties | null>(null);

export function useDuties(): Duties {
  const duties = useContext(DutiesContext);
  if (!duties) throw new Error('useDuties must be used within SessionDuties');
  return duties;
}
