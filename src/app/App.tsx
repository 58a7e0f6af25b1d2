// The root: the app-wide providers around the shell.
import { View } from 'react-native';
import { SettingsProvider } from '#/settings/SettingsProvider';

export function App() {
  return (
    <SettingsProvider>
      <View />
    </SettingsProvider>
  );
}
