// What react-native-webrtc needs to film the screen: Android only lets a foreground service do it.
// Without the service the track comes all the same, has no frames, and nobody is told.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withMainApplication } from 'expo/config-plugins';
import { withResources } from './resources.ts';

const PERMISSIONS = [
  'android.permission.FOREGROUND_SERVICE',
  'android.permission.FOREGROUND_SERVICE_MEDIA_PROJECTION',
];

const ON_CREATE = 'super.onCreate()';
const ENABLE_SERVICE =
  'com.oney.WebRTCModule.WebRTCModuleOptions.getInstance().enableMediaProjectionService = true';

/** The service finds its notification's icon by this name: a phone with an arrow leaving it. */
const ICON_FILE = 'drawable/ic_notification.xml';
const ICON = `<vector xmlns:android="http://schemas.android.com/apk/res/android"
  android:width="24dp" android:height="24dp" android:viewportWidth="24" android:viewportHeight="24">
  <path android:strokeColor="#FFFFFFFF" android:strokeWidth="2"
    android:strokeLineCap="round" android:strokeLineJoin="round"
    android:pathData="M16,6V4a2,2 0,0 0,-2 -2H6a2,2 0,0 0,-2 2v16a2,2 0,0 0,2 2h8a2,2 0,0 0,2 -2v-2M10,12h12M19,9l3,3l-3,3" />
</vector>`;

function enableService(source: string): string {
  if (source.includes(ENABLE_SERVICE)) return source;
  if (!source.includes(ON_CREATE)) {
    throw new Error(`MainApplication has no "${ON_CREATE}": screen sharing would show nothing.`);
  }
  return source.replace(ON_CREATE, `${ON_CREATE}\n    ${ENABLE_SERVICE}`);
}

export function withScreenCapture(config: ExpoConfig): ExpoConfig {
  const permitted = AndroidConfig.Permissions.withPermissions(config, PERMISSIONS);
  return withMainApplication(withResources(permitted, [[ICON_FILE, ICON]]), (project) => {
    project.modResults.contents = enableService(project.modResults.contents);
    return project;
  });
}
