// A session or a sharing run ends with the app's window, and Android ends that more often than its users
// mean: at changes of the device that the app doesn't claim, and at Back.
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest, withMainActivity } from 'expo/config-plugins';

/** What the template doesn't claim. The arrow keys of a keyboard that is plugged in or out; the size and
 * the weight of letters; and what is another on the other screen of a phone that folds, or on a desk: the
 * size of everything, the colours, the touch. */
const LETTERS = ['fontScale', 'fontWeightAdjustment'];
const CHANGES = ['navigation', ...LETTERS, 'density', 'colorMode', 'touchscreen'];

/** What Back does once no screen has a use for it. From Android 12 on the template leaves it to Android,
 * which keeps the window only if the app was opened from the home screen: not from the store or a mail. */
const BACK = / {2}override fun invokeDefaultOnBackPressed\(\) \{\n[\s\S]*?\n {2}\}\n/;
const TO_THE_BACKGROUND = `  override fun invokeDefaultOnBackPressed() {
    if (!moveTaskToBack(false)) super.invokeDefaultOnBackPressed()
  }
`;

function withClaimedChanges(config: ExpoConfig): ExpoConfig {
  return withAndroidManifest(config, (project) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(project.modResults);
    const claimed = activity['android:configChanges']?.split('|') ?? [];
    activity['android:configChanges'] = [...new Set([...claimed, ...CHANGES])].join('|');
    return project;
  });
}

export function withLastingWindow(config: ExpoConfig): ExpoConfig {
  return withMainActivity(withClaimedChanges(config), (project) => {
    const { modResults: mainActivity } = project;
    if (!BACK.test(mainActivity.contents)) {
      throw new Error('MainActivity says nothing of Back: it would end sessions and sharing.');
    }
    mainActivity.contents = mainActivity.contents.replace(BACK, TO_THE_BACKGROUND);
    return project;
  });
}
