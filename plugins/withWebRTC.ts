// What react-native-webrtc needs of the Android project. WebRTCSetUp.kt says why.
import { readFile, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withMainApplication } from 'expo/config-plugins';

const PERMISSIONS = [
  'android.permission.FOREGROUND_SERVICE',
  'android.permission.FOREGROUND_SERVICE_MEDIA_PROJECTION',
  'android.permission.WAKE_LOCK',
];

const SOURCE = 'WebRTCSetUp.kt';
const CALL = 'setUpWebRTC(this, reactHost)';
/** The last step of `onCreate`: React Native is loaded by then, and hasn't started. */
const LAST_STEP = 'ApplicationLifecycleDispatcher.onApplicationCreate(this)';

function callSetUp(mainApplication: string): string {
  if (mainApplication.includes(CALL)) return mainApplication;
  if (!mainApplication.includes(LAST_STEP)) {
    throw new Error(`MainApplication has no "${LAST_STEP}": screen sharing would show nothing.`);
  }
  return mainApplication.replace(LAST_STEP, `${LAST_STEP}\n    ${CALL}`);
}

export function withWebRTC(config: ExpoConfig): ExpoConfig {
  const permitted = AndroidConfig.Permissions.withPermissions(config, PERMISSIONS);
  return withMainApplication(permitted, async (project) => {
    const { modResults: mainApplication, modRequest } = project;
    mainApplication.contents = callSetUp(mainApplication.contents);
    const [itsPackage] = mainApplication.contents.match(/^package .+$/m) ?? [];
    const source = await readFile(join(modRequest.projectRoot, 'plugins', SOURCE), 'utf8');
    await writeFile(join(dirname(mainApplication.path), SOURCE), `${itsPackage}\n\n${source}`);
    return project;
  });
}
