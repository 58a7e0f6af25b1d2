// The icon of the app's notices. Without one they wear the launcher's: a white blob, since Android
// draws only its outline, and on Android 8.0 one that crashes the system's interface.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest } from 'expo/config-plugins';
import { withResources } from './resources.ts';

/** A phone with an arrow leaving it. The service that films the screen finds it by this name. */
const ICON_FILE = 'drawable/ic_notification.xml';
const ICON = `<vector xmlns:android="http://schemas.android.com/apk/res/android"
  android:width="24dp" android:height="24dp" android:viewportWidth="24" android:viewportHeight="24">
  <path android:strokeColor="#FFFFFFFF" android:strokeWidth="2"
    android:strokeLineCap="round" android:strokeLineJoin="round"
    android:pathData="M16,6V4a2,2 0,0 0,-2 -2H6a2,2 0,0 0,-2 2v16a2,2 0,0 0,2 2h8a2,2 0,0 0,2 -2v-2M10,12h12M19,9l3,3l-3,3" />
</vector>`;

/** Who posts notices: the app, and the push service for an app that isn't running. */
const ASKED_FOR_AS = [
  'expo.modules.notifications.default_notification_icon',
  'com.google.firebase.messaging.default_notification_icon',
];

export function withNoticeIcon(config: ExpoConfig): ExpoConfig {
  return withAndroidManifest(withResources(config, [[ICON_FILE, ICON]]), (project) => {
    const { addMetaDataItemToMainApplication, getMainApplicationOrThrow } = AndroidConfig.Manifest;
    const application = getMainApplicationOrThrow(project.modResults);
    for (const name of ASKED_FOR_AS) {
      addMetaDataItemToMainApplication(application, name, '@drawable/ic_notification', 'resource');
    }
    return project;
  });
}
