// The root: the app-wide providers around the shell.
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AuthProvider } from '#/auth/AuthProvider';
import { HostProvider } from '#/host/HostProvider';
import { SettingsProvider } from '#/settings/SettingsProvider';
import { DialogHost } from '#/ui/dialogs/DialogHost';
import { KitDoor } from '#/ui/kit/KitDoor';
import { LayoutRoot } from '#/ui/LayoutRoot';
import { startMetrics } from '#/ui/startMetrics';
import { AppContent } from './AppContent';

export function App() {
  return (
    <KitDoor>
      <SafeAreaProvider initialMetrics={startMetrics}>
        <LayoutRoot>
          <SettingsProvider>
            <AuthProvider>
              <HostProvider>
                <AppContent />
              </HostProvider>
            </AuthProvider>
            <DialogHost />
          </SettingsProvider>
        </LayoutRoot>
      </SafeAreaProvider>
    </KitDoor>
  );
}
