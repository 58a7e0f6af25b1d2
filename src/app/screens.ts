// Every screen but the first. A page fetches their code after it has opened; a phone has it at hand,
// and evaluates it when it is asked for.
import { loadHost } from '#/host/HostProvider';
import { deferred } from '#/ui/deferred';

export const DeviceListScreen = deferred(
  async () => (await import('#/screens/devices/DeviceListScreen')).DeviceListScreen,
);
export const SessionScreen = deferred(
  async () => (await import('#/session/SessionScreen')).SessionScreen,
  { wayBack: (props) => props.onDisconnect },
);
export const HostScreen = deferred(async () => {
  const [code] = await Promise.all([import('#/host/screen/HostScreen'), loadHost()]);
  return code.HostScreen;
});
export const StationHostScreen = deferred(async () => {
  const [code] = await Promise.all([import('./StationHostScreen'), loadHost()]);
  return code.StationHostScreen;
});
export const GuestHostScreen = deferred(
  async () => (await import('#/host/guest/GuestHostScreen')).GuestHostScreen,
);
export const SettingsScreen = deferred(
  async () => (await import('#/screens/settings/SettingsScreen')).SettingsScreen,
);
export const ContactsScreen = deferred(
  async () => (await import('#/screens/contacts/ContactsScreen')).ContactsScreen,
);
export const DeviceHistoryScreen = deferred(
  async () => (await import('#/screens/history/device/DeviceHistoryScreen')).DeviceHistoryScreen,
);
export const SessionHistoryScreen = deferred(
  async () =>
    (await import('#/screens/history/sessions/SessionHistoryScreen')).SessionHistoryScreen,
);
export const ClientStationEnrollScreen = deferred(
  async () =>
    (await import('#/screens/stationEnroll/ClientStationEnrollScreen')).ClientStationEnrollScreen,
);
export const ClientStationSettingsScreen = deferred(
  async () =>
    (await import('#/screens/stationSettings/ClientStationSettingsScreen'))
      .ClientStationSettingsScreen,
);

/** For whoever is signed in: the light screens. Session, host, files and tools wait to be asked for. */
export function preloadAccountScreens(): void {
  const records = [ContactsScreen, DeviceHistoryScreen, SessionHistoryScreen];
  for (const screen of [DeviceListScreen, ...records]) screen.preload();
}
