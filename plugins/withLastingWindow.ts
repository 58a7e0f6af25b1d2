// Android makes the app's window anew at every change of the device that the app doesn't claim, and a
// session or a sharing run ends with its window. The template misses two that come in the middle of one.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest } from 'expo/config-plugins';

/** The arrow keys of a keyboard that is plugged in or out, and the size of letters. */
const CHANGES = ['navigation', 'fontScale'];

export function withLastingWindow(config: ExpoConfig): ExpoConfig {
  return withAndroidManifest(config, (project) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(project.modResults);
    const claimed = activity['android:configChanges']?.split('|') ?? [];
    activity['android:configChanges'] = [...new Set([...claimed, ...CHANGES])].join('|');
    return project;
  });
}
