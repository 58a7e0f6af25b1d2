// Holds what the bars' buttons start and the banners tell. The session screen puts it round everything
// that lies over the picture, inside its own contexts.
import { createContext, type ReactNode, useContext } from 'react';
import { FixedLook } from '#/ui/theme';
import { type BlackScreen, useBlackScreen } from '../blackScreen/useBlackScreen';
import { type Microphone, useMicrophone } from '../microphone/useMicrophone';
import { type Reboot, useReboot } from '../reboot/useReboot';
import { type Recorder, useRecorder } from '../recording/useRecorder';
import { type PreloginGuard, usePreloginGuard } from '../unlock/usePreloginGuard';
import { type Unlock, useUnlock } from '../unlock/useUnlock';
import { FactsContext, type HostFacts } from './HostFacts';

type Duties = {
  microphone: Microphone;
  blackScreen: BlackScreen;
  recorder: Recorder;
  reboot: Reboot;
  unlock: Unlock;
  guard: PreloginGuard;
};

const DutiesContext = createContext<Duties | null>(null);

export function useDuties(): Duties {
  const duties = useContext(DutiesContext);
  if (!duties) throw new Error('useDuties must be used within SessionDuties');
  return duties;
}

export function SessionDuties({ facts, children }: { facts: HostFacts; children: ReactNode }) {
  return (
    <FactsContext value={facts}>
      <FixedLook value="dark">
        <DutiesHolder>{children}</DutiesHolder>
      </FixedLook>
    </FactsContext>
  );
}

function DutiesHolder({ children }: { children: ReactNode }) {
  const duties: Duties = {
    microphone: useMicrophone(),
    blackScreen: useBlackScreen(),
    recorder: useRecorder(),
    reboot: useReboot(),
    unlock: useUnlock(),
    guard: usePreloginGuard(),
  };
  return <DutiesContext value={duties}>{children}</DutiesContext>;
}
