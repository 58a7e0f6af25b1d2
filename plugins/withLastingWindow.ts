// Android makes the app's window anew at every change of the device that the app doesn't claim, and a
// session or a sharing run ends with its window. The template misses those that come in the middle of one.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest } from 'expo/config-plugins';

/** The arrow keys of a keyboard that is plugged in or out; the size and the weight of letters; and
 * the size of everything, which is also another on the other screen of a phone that folds. */
const CHANGES = ['navigation', 'fontScale', 'fontWeightAdjustment', 'density'];

export function withLastingWindow(config: ExpoConfig): ExpoConfig {
  return withAndroidManifest(config, (project) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(project.modResults);
    const claimed = activity['android:configChanges']?.split('|') ?? [];
    activity['android:configChanges'] = [...new Set([...claimed, ...CHANGES])].join('|');
    return project;
  });
}
