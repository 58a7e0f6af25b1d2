// What the phone shows until the app has drawn its first screen: the ground of the dark look, in which the app
// opens unless its user has chosen another, and before that, on Android 7 to 11, its icon too. From Android 12
// on the system adds the icon itself.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidStyles } from 'expo/config-plugins';
import { withResources } from './resources.ts';

const GROUND = '<resources><color name="start_ground">#0b1220</color></resources>';

const SCREEN = `<layer-list xmlns:android="http://schemas.android.com/apk/res/android">
  <item android:drawable="@color/start_ground" />
  <item android:drawable="@drawable/start_icon" android:gravity="center" android:width="96dp" android:height="96dp" />
</layer-list>`;

const ICON = `<vector xmlns:android="http://schemas.android.com/apk/res/android"
  android:width="96dp" android:height="96dp" android:viewportWidth="1024" android:viewportHeight="1024">
  <path android:fillColor="#2563eb"
    android:pathData="M246,0H778a246,246 0,0 1,246 246V778a246,246 0,0 1,-246 246H246a246,246 0,0 1,-246 -246V246a246,246 0,0 1,246 -246z" />
  <path android:strokeColor="#ffffff" android:strokeWidth="56" android:strokeLineCap="round"
    android:pathData="M292,270H732a56,56 0,0 1,56 56V594a56,56 0,0 1,-56 56H292a56,56 0,0 1,-56 -56V326a56,56 0,0 1,56 -56zM400,776H624" />
  <path android:fillColor="#ffffff" android:pathData="M452,372L601,500L539,507L572,573L534,592L500,524L452,566z" />
</vector>`;

/** The window's theme while the app is loaded, and from then on. */
const STYLES: [style: string, item: string, value: string][] = [
  ['Theme.App.SplashScreen', 'android:windowBackground', '@drawable/start_screen'],
  ['Theme.App.SplashScreen', 'android:windowSplashScreenBackground', '@color/start_ground'],
  ['AppTheme', 'android:windowBackground', '@color/start_ground'],
];

export function withStartScreen(config: ExpoConfig): ExpoConfig {
  const drawn = withResources(config, [
    ['values/start_screen.xml', GROUND],
    ['drawable/start_screen.xml', SCREEN],
    ['drawable/start_icon.xml', ICON],
  ]);
  return withAndroidStyles(drawn, (project) => {
    for (const [name, item, value] of STYLES) {
      project.modResults = AndroidConfig.Styles.assignStylesValue(project.modResults, {
        add: true,
        parent: { name },
        name: item,
        value,
      });
    }
    return project;
  });
}
