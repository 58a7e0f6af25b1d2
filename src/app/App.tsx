// The root: the app-wide providers around the shell.
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { AuthProvider } from '#/auth/AuthProvider';
import { SettingsProvider } from '#/settings/SettingsProvider';
import { DialogHost } from '#/ui/dialogs/DialogHost';
import { LayoutRoot } from '#/ui/LayoutRoot';
import { KitDoor } from '#/ui/sheet/KitDoor';
import { Shell } from './Shell';

export function App() {
  return (
    <KitDoor>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <GestureHandlerRootView style={styles.root}>
          <LayoutRoot>
            <SettingsProvider>
              <AuthProvider>
                <Shell />
              </AuthProvider>
              <DialogHost />
            </SettingsProvider>
          </LayoutRoot>
        </GestureHandlerRootView>
      </SafeAreaProvider>
    </KitDoor>
  );
}

const styles = StyleSheet.create({ root: { flex: 1 } });
