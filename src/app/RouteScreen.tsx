// The screen of each route, and where its controls lead.
import { useEffect, useRef } from 'react';
import { useAuth } from '#/auth/AuthProvider';
import type { SignInLink } from '#/auth/useSignInLink';
import { useLifetime } from '#/common/useLifetime';
import { useHostValues } from '#/host/HostProvider';
import { useTexts } from '#/i18n/i18n';
import { markLocalSessionEnded } from '#/screens/devices/localSessionEnd';
import { LoginScreen } from '#/screens/login/LoginScreen';
import type { SessionRouteParams } from '#/session/ground/SessionRouteParams';
import { showDialog } from '#/ui/dialogs/dialogs';
import { LoadingPage } from '#/ui/LoadingPage';
import { wasMeant } from '#/ui/wasMeant';
import { type AppMode, settingsRouteFor } from './appMode';
import { type ScreenRoute, type SimpleRouteName, simpleRoute } from './route';
import {
  ClientStationEnrollScreen,
  ClientStationSettingsScreen,
  ContactsScreen,
  DeviceHistoryScreen,
  DeviceListScreen,
  HostScreen,
  preloadAccountScreens,
  SessionHistoryScreen,
  SessionScreen,
  SettingsScreen,
  StationHostScreen,
} from './screens';

type RouteScreenProps = {
  route: ScreenRoute;
  mode: AppMode;
  go: (route: ScreenRoute) => void;
  signInLink: SignInLink;
};

/**
 * The hooks stand above the early return for a sign-out, because React needs the same hooks in the
 * same order at each drawing.
 */
export function RouteScreen({ route, mode, go, signInLink }: RouteScreenProps) {
  const t = useTexts();
  const { viewerCount } = useHostValues();
  const { accessToken, isSigningOut } = useAuth();
  // Bound to the current route and handed to the dialog in `connect` as its `until`.
  const until = useLifetime(route);
  // Minus infinity stands for "not left yet": the time passed since then comes out as infinitely
  // long. It is a ref because noting the moment need not draw anything.
  const leftHostAt = useRef(Number.NEGATIVE_INFINITY);

  // The effect depends on this boolean and not on the token, so replacing one token by another
  // does not start the preloading again. A sign-out followed by a sign-in does.
  const isSignedIn = accessToken !== null;
  useEffect(() => {
    if (isSignedIn) preloadAccountScreens();
  }, [isSignedIn]);

  // Makes a handler for a route without parameters. Routes that carry some, `session` and
  // `interventions`, are built by hand where they are needed.
  const to = (name: SimpleRouteName) => () => go(simpleRoute(name));

  /** A phone that is being controlled can't control another device. */
  const connect = (params: SessionRouteParams) => {
    // What blocks is a viewer, not the sharing itself: with a count of 0 the session opens even
    // while this phone is ready to be viewed.
    if (viewerCount === 0) return go({ name: 'session', ...params });
    showDialog({
      title: t('host.controlledBlockTitle'),
      message: t('host.controlledBlockMessage'),
      buttons: [{ label: t('host.controlledBlockClose'), style: 'cancel' }],
      until,
    });
  };
  const openHost = () => {
    // `leaveHost` notes when the host screen was left, and `wasMeant` judges by that moment
    // whether this press counts. If it says no, the press does nothing.
    if (wasMeant('hostLeft', leftHostAt.current)) go(simpleRoute('host'));
  };
  const leaveHost = () => {
    // Noted before the route changes, so that the moment is there once the device list can be
    // pressed. The ref belongs to this component, which must stay mounted across the change for
    // `openHost` to read it.
    leftHostAt.current = performance.now();
    go(simpleRoute('devices'));
  };

  // A screen goes as its user's sign-out begins, and with it all that it asks and waits for.
  if (isSigningOut) return <LoadingPage />;

  // Nothing here asks whether the mode allows the route, so that must be settled before a route is
  // passed in.
  switch (route.name) {
    case 'login':
      return (
        <LoginScreen
          onAuthenticated={to('devices')}
          onConfigureClientStation={to('stationEnroll')}
          magicLinkToken={signInLink.token}
          onMagicLinkTaken={signInLink.onTaken}
        />
      );
    case 'stationEnroll':
      return <ClientStationEnrollScreen onBack={to('login')} />;
    case 'devices':
      // The settings depend on the mode: on a client station where a technician has opened this
      // list they are `stationSettings`, since `isRouteAllowed` refuses `settings` there.
      return (
        <DeviceListScreen
          onConnect={connect}
          onSettings={to(settingsRouteFor(mode))}
          onHost={openHost}
          onContacts={to('contacts')}
          onHistory={to('history')}
          onShowInterventions={(clientId) =>
            go({ name: 'interventions', clientId, from: 'devices' })
          }
        />
      );
    case 'host':
      // On a client station the host screen is the home, so it gets a way to the settings but none
      // back. For an account it lies behind the device list, and going back passes through
      // `leaveHost`.
      return mode === 'clientStation' ? (
        <StationHostScreen onSettings={to('stationSettings')} />
      ) : (
        <HostScreen onBack={leaveHost} />
      );
    case 'stationSettings':
      // `devices` is allowed on a station only while a technician is active; `host` is allowed
      // there at any time.
      return <ClientStationSettingsScreen onOpenDevices={to('devices')} onBack={to('host')} />;
    case 'session':
      return (
        <SessionScreen
          {...route}
          onDisconnect={() => {
            // The mark is set before the route changes, so it already stands when the device list
            // is drawn.
            markLocalSessionEnded(route.hostId);
            go(simpleRoute('devices'));
          }}
        />
      );
    case 'settings':
      return <SettingsScreen onBack={to('devices')} />;
    case 'contacts':
      return (
        <ContactsScreen
          onConnect={connect}
          onShowInterventions={(clientId) =>
            go({ name: 'interventions', clientId, from: 'contacts' })
          }
          onBack={to('devices')}
        />
      );
    case 'history':
      return <SessionHistoryScreen onConnect={connect} onBack={to('devices')} />;
    case 'interventions':
      // The key gives each client a screen of its own: when the id changes, React mounts a new
      // one, and no state of the previous client is carried over. Back goes to `from`, the list
      // that opened it, either `devices` or `contacts`.
      return (
        <DeviceHistoryScreen
          key={route.clientId}
          clientId={route.clientId}
          onBack={to(route.from)}
        />
      );
  }
}
