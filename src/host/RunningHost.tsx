// Runs the app's one host, and shows over every screen what can't wait: a viewer's message, and the
// question whether somebody may come in.
import { FaultBarrier } from '#/ui/FaultBarrier';
import { ChatOverlays } from './chat/ChatOverlays';
import { ConsentPrompt } from './consent/ConsentPrompt';
import { HostController } from './controller/HostController';
import type { HostSettings } from './controller/hostIdentity';
import { useHostController } from './controller/useMobileHostMode';
import { isHostSharing } from './ground/hostState';
import { useArrivalNotice } from './received/useArrivalNotice';
import { useBackgroundOnBackWhileSharing } from './useBackgroundOnBackWhileSharing';

export const createHost = (settings: HostSettings) => new HostController(settings);

type RunningHostProps = { controller: HostController; settings: HostSettings };

export function RunningHost({ controller, settings }: RunningHostProps) {
  const host = useHostController(controller, settings);
  const sharing = isHostSharing(host.status);
  useBackgroundOnBackWhileSharing(sharing);
  useArrivalNotice();
  const [waiting] = host.pendingConsents;
  const decline = () => waiting && host.declineConsent(waiting.viewerId, waiting.seq);
  // A viewer who hears nothing would go on waiting.
  const refuseAndStop = () => {
    for (const { viewerId, seq } of host.pendingConsents) host.declineConsent(viewerId, seq);
    void host.stop();
  };
  return (
    <>
      <ChatOverlays host={host} />
      {waiting && (
        <FaultBarrier key={waiting.seq} onFault={decline}>
          <ConsentPrompt
            viewer={waiting}
            onAccept={() => host.acceptConsent(waiting.viewerId, waiting.seq)}
            onDecline={decline}
            onStop={refuseAndStop}
          />
        </FaultBarrier>
      )}
    </>
  );
}
