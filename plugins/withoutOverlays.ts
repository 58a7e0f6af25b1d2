// The template asks for "Display over other apps", which only the app's own native modules can use. Where
// they are linked, their own manifest asks for it, so it must not be blocked, but only not asked for here.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest } from 'expo/config-plugins';

const OVERLAY = 'SYSTEM_ALERT_WINDOW';

export function withoutOverlays(config: ExpoConfig): ExpoConfig {
  return withAndroidManifest(config, (project) => {
    const { getAndroidPermissions, removePermissions } = AndroidConfig.Permissions;
    // A module's own config plugin may ask for it as well.
    if (!getAndroidPermissions(project).some((name) => name.endsWith(OVERLAY))) {
      removePermissions(project.modResults, [OVERLAY]);
    }
    return project;
  });
}
