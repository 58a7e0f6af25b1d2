// Holds this phone's host for the whole life of the app. The host's own code comes with the first
// screen that can start it; until then nothing is shared, and nobody can be waiting.
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useState,
  useSyncExternalStore,
} from 'react';
import { useAuth } from '#/auth/AuthProvider';
import { Store } from '#/common/Store';
import { useLifetime } from '#/common/useLifetime';
import { translate } from '#/i18n/i18n';
import { useSettings } from '#/settings/SettingsProvider';
import { useStation } from '#/station/stationStore';
import { showDialog } from '#/ui/dialogs/dialogs';
import { setupConsentNotificationResponseListener } from './consent/consentNotification';
import type { HostController } from './controller/HostController';
import type { HostSettings } from './controller/hostIdentity';
import { AT_REST, type HostValues, type MobileHostState } from './ground/hostState';
import { useAutoAccept, useEarlierSwitch } from './useAutoAccept';

const hostCode = new Store<typeof import('./RunningHost') | null>(null);

/** A screen that calls `useHost` waits for this before it shows. */
export async function loadHost(): Promise<void> {
  hostCode.set(await import('./RunningHost'));
}

/** Null until the host's code is there. */
const HostContext = createContext<HostController | null | undefined>(undefined);

export function HostProvider({ children }: { children: ReactNode }) {
  const settings = useHostSettings();
  const code = useSyncExternalStore(hostCode.subscribe, hostCode.get);
  const [controller, setController] = useState<HostController | null>(null);
  // Set while drawing, so that it is there for a screen that came together with the code.
  if (code && !controller) setController(code.createHost(settings));
  useExpiredRequestNotice(controller);
  useEarlierSwitch();
  return (
    <HostContext value={controller}>
      {children}
      {code && controller && <code.RunningHost controller={controller} settings={settings} />}
    </HostContext>
  );
}

function useHostSettings(): HostSettings {
  const { accessToken, isSigningOut } = useAuth();
  const { imeAutoSwitch } = useSettings().settings;
  const [autoAccept] = useAutoAccept();
  const stationMode = useStation().load === 'present';
  // A sign-out may take seconds, in which no screen would show who is still in.
  const ownToken = stationMode || isSigningOut ? null : accessToken;
  return { accessToken: ownToken, stationMode, guest: undefined, autoAccept, imeAutoSwitch };
}

/** A request's notification can outlive the request, and even the run of the app that posted it. */
function useExpiredRequestNotice(controller: HostController | null): void {
  const until = useLifetime();
  const onTap = useEffectEvent((viewerId: string) => {
    if (controller?.latest().pendingConsents.some((one) => one.viewerId === viewerId)) return;
    showDialog({
      title: translate('host.consentNotification.expiredTitle'),
      message: translate('host.consentNotification.expiredBody'),
      until,
    });
  });
  useEffect(() => setupConsentNotificationResponseListener((viewerId) => onTap(viewerId)), []);
}

const resting = new Store(AT_REST);

/** How the host stands, for any screen: asking loads none of it. */
export function useHostValues(): HostValues {
  const controller = useContext(HostContext);
  if (controller === undefined) throw new Error('useHost doit être utilisé dans un HostProvider');
  const { subscribe, get } = controller?.values ?? resting;
  return useSyncExternalStore(subscribe, get);
}

/** For any screen too. The stop ends once nothing of a run is left. */
export function useStopSharing(): () => Promise<void> {
  const controller = useContext(HostContext);
  return async () => controller?.commands.stop();
}

export function useHost(): MobileHostState {
  const values = useHostValues();
  const controller = useContext(HostContext);
  if (!controller) throw new Error('useHost needs loadHost to have ended');
  return { ...values, ...controller.commands };
}
