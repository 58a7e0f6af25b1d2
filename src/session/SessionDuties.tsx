// Holds what the bars' buttons start and the banners tell. The session screen puts it round everything
// that lies over the picture, inside its own contexts.
import type { ReactNode } from 'react';
import { FixedLook } from '#/ui/theme';
import { type Duties, DutiesContext } from './bars/DutiesContext';
import { useSummaryOrganization } from './bars/useSummaryOrganization';
import { useBlackScreen } from './blackScreen/useBlackScreen';
import { FactsContext, type HostFacts } from './ground/HostFacts';
import { useMicrophone } from './microphone/useMicrophone';
import { useReboot } from './reboot/useReboot';
import { useRecorder } from './recording/useRecorder';
import { usePreloginGuard } from './unlock/usePreloginGuard';
import { useUnlock } from './unlock/useUnlock';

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
    summaryWriter: useSummaryOrganization(),
  };
  return <DutiesContext value={duties}>{children}</DutiesContext>;
}
