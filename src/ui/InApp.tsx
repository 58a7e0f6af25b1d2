// What components of this folder need around them, for tests and for pages outside the app.
import type { ReactNode } from 'react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { SettingsProvider } from '#/settings/SettingsProvider';
import { DialogHost } from './dialogs/DialogHost';
import { LayoutRoot } from './LayoutRoot';
import { FixedLook } from './theme';

// Unit tests have no window to measure.
const METRICS = initialWindowMetrics ?? {
  frame: { x: 0, y: 0, width: 360, height: 720 },
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
};

export function InApp({
  look = null,
  children,
}: {
  look?: 'dark' | 'light' | null;
  children: ReactNode;
}) {
  return (
    <SafeAreaProvider initialMetrics={METRICS}>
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
