// Android refuses plain http, but for a build that is made to speak it.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest } from 'expo/config-plugins';

export function withPlainHttp(config: ExpoConfig, allowed: boolean): ExpoConfig {
  return withAndroidManifest(config, (project) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults);
    application.$['android:usesCleartextTraffic'] = allowed ? 'true' : 'false';
    return project;
  });
}
