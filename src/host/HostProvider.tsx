// Runs this phone's host for the whole life of the app, and shows over every screen what can't wait:
// a viewer's message, and the question whether somebody may come in.
import { createContext, type ReactNode, useContext } from 'react';
import { useAuth } from '#/auth/AuthProvider';
import { useSettings } from '#/settings/SettingsProvider';
import { useStation } from '#/station/stationStore';
import { ChatOverlays } from './chat/ChatOverlays';
import { ConsentPrompt } from './consent/ConsentPrompt';
import { isHostSharing, type MobileHostState } from './controller/hostState';
import { useMobileHostMode } from './controller/useMobileHostMode';

const HostContext = createContext<MobileHostState | null>(null);

export function HostProvider({ children }: { children: ReactNode }) {
  const { accessToken, isSigningOut } = useAuth();
  const { settings } = useSettings();
  const onStation = useStation().load === 'present';
  // A sign-out may take seconds, in which no screen would show who is still in.
  const ownToken = onStation || isSigningOut ? null : accessToken;
  const host = useMobileHostMode(ownToken, settings.autoAccept, undefined, settings.imeAutoSwitch);
  const [waiting] = host.pendingConsents;
  return (
    <HostContext value={host}>
      {children}
      {/* What was typed and not sent goes with its run, and so with its account. */}
      {isHostSharing(host.status) && <ChatOverlays host={host} />}
      {waiting && (
        <ConsentPrompt
          key={waiting.seq}
          viewer={waiting}
          onAccept={() => host.acceptConsent(waiting.viewerId)}
          onDecline={() => host.declineConsent(waiting.viewerId)}
        />
      )}
    </HostContext>
  );
}

export function useHost(): MobileHostState {
  const host = useContext(HostContext);
  if (!host) throw new Error('useHost doit être utilisé dans un HostProvider');
  return host;
}
