// What react-native-webrtc needs to film the screen: Android only lets a foreground service do it.
// Without the service the track comes all the same, has no frames, and nobody is told.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withMainApplication } from 'expo/config-plugins';

const PERMISSIONS = [
  'android.permission.FOREGROUND_SERVICE',
  'android.permission.FOREGROUND_SERVICE_MEDIA_PROJECTION',
];

const ON_CREATE = 'super.onCreate()';
const ENABLE_SERVICE =
  'com.oney.WebRTCModule.WebRTCModuleOptions.getInstance().enableMediaProjectionService = true';

function enableService(source: string): string {
  if (source.includes(ENABLE_SERVICE)) return source;
  if (!source.includes(ON_CREATE)) {
    throw new Error(`MainApplication has no "${ON_CREATE}": screen sharing would show nothing.`);
  }
  return source.replace(ON_CREATE, `${ON_CREATE}\n    ${ENABLE_SERVICE}`);
}

export function withScreenCapture(config: ExpoConfig): ExpoConfig {
  const permitted = AndroidConfig.Permissions.withPermissions(config, PERMISSIONS);
  return withMainApplication(permitted, (project) => {
    project.modResults.contents = enableService(project.modResults.contents);
    return project;
  });
}
