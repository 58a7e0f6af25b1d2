// What components of this folder need around them, for tests and for pages outside the app.
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { SettingsProvider } from '#/settings/SettingsProvider';
import { DialogHost } from './dialogs/DialogHost';
import { LayoutRoot } from './LayoutRoot';
import { startMetrics } from './startMetrics';
import { FixedLook } from './theme';

export function InApp({
  look = null,
  children,
}: {
  look?: 'dark' | 'light' | null;
  children: ReactNode;
}) {
  return (
    <SafeAreaProvider initialMetrics={startMetrics}>
      <LayoutRoot>
        <SettingsProvider>
          <FixedLook value={look}>
            {children}
            <DialogHost />
          </FixedLook>
        </SettingsProvider>
      </LayoutRoot>
    </SafeAreaProvider>
  );
}
