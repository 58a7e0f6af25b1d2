// The screen of each route, and where its controls lead.
import { useTexts } from '#/i18n/i18n';
import { type AppMode, settingsRouteFor } from './appMode';
import { ComingScreen } from './ComingScreen';
import { type Route, simpleRoute } from './route';

type RouteScreenProps = { route: Route; mode: AppMode; go: (route: Route) => void };

export function RouteScreen({ route, mode, go }: RouteScreenProps) {
  const t = useTexts();
  const toDevices = () => go(simpleRoute('devices'));

  switch (route.name) {
    case 'login':
      return <ComingScreen title={t('login.submit')} />;
    case 'stationEnroll':
      return (
        <ComingScreen
          title={t('clientStation.enrollTitle')}
          onBack={() => go(simpleRoute('login'))}
        />
      );
    case 'devices':
      return (
        <ComingScreen
          title={t('devices.title')}
          onBack={() => go(simpleRoute(settingsRouteFor(mode)))}
        />
      );
    case 'host':
      return <ComingScreen title={t('host.title')} onBack={toDevices} />;
    case 'stationSettings':
      return (
        <ComingScreen
          title={t('clientStation.settingsTitle')}
          onBack={() => go(simpleRoute('host'))}
        />
      );
    case 'session':
      return (
        <ComingScreen title={t('session.connectingTo', { id: route.hostId })} onBack={toDevices} />
      );
    case 'settings':
      return <ComingScreen title={t('settings.title')} onBack={toDevices} />;
    case 'contacts':
      return <ComingScreen title={t('contacts.title')} onBack={toDevices} />;
    case 'history':
      return <ComingScreen title={t('history.title')} onBack={toDevices} />;
    case 'interventions':
      return (
        <ComingScreen title={t('interventions.title')} onBack={() => go(simpleRoute(route.from))} />
      );
  }
}
