import type { ExpoConfig } from 'expo/config';
import { version } from './package.json';
import { withLastingWindow } from './plugins/withLastingWindow.ts';
import { withNoticeIcon } from './plugins/withNoticeIcon.ts';
import { withoutOverlays } from './plugins/withoutOverlays.ts';
import { withPlainHttp } from './plugins/withPlainHttp.ts';
import { withReleaseKey } from './plugins/withReleaseKey.ts';
import { withServiceLabels } from './plugins/withServiceLabels.ts';
import { withStartScreen } from './plugins/withStartScreen.ts';
import { withWebRTC } from './plugins/withWebRTC.ts';
import defaults from './src/build/defaultEndpoints.json';

// One code base, two editions: EXPO_PUBLIC_EDITION is "account" (the default) or "quick-support".
// docs/android.md lists all settings.
const quickSupport = process.env.EXPO_PUBLIC_EDITION === 'quick-support';

const api = new URL(process.env.EXPO_PUBLIC_API_URL || defaults.api);
const site = new URL(process.env.EXPO_PUBLIC_SITE_URL || defaults.site);
const signaling = new URL(process.env.EXPO_PUBLIC_SIGNALING_URL || defaults.signaling);
const speaksPlainHttp = [api, site, signaling].some(({ protocol }) =>
  /^(http|ws):$/.test(protocol),
);

// The links in sign-in mails open the app, which takes no token from a link that isn't https.
const mailedLinks = (quickSupport ? [] : [api, site])
  .filter(({ protocol }) => protocol === 'https:')
  .map(({ hostname, port }) => ({
    scheme: 'https',
    host: hostname,
    ...(port && { port }),
    pathPrefix: '/magic-link/app',
  }));

/** Android takes an update only with a higher one. Unless it is set, version 1.2.3 has 10203. */
function versionCode(): number {
  const setting = process.env.TRESOLVA_VERSION_CODE;
  if (!setting)
    return version.split('.').reduce((code, part) => code * 100 + Number.parseInt(part, 10), 0);
  if (!/^[1-9]\d*$/.test(setting)) throw new Error('TRESOLVA_VERSION_CODE must be a whole number.');
  return Number(setting);
}

/** Android takes an update only for the app of the same ID, and keeps that app's data. */
function applicationId(): string {
  const setting = process.env.TRESOLVA_APPLICATION_ID;
  if (!setting) return quickSupport ? 'com.halvenor.tresolva.brisk' : 'com.halvenor.tresolva';
  if (!/^[a-z]\w*(\.[a-z]\w*)+$/i.test(setting)) {
    throw new Error('TRESOLVA_APPLICATION_ID must be of the form "org.example.app".');
  }
  return setting;
}

const config: ExpoConfig = {
  name: quickSupport ? 'Tresolva Brisk' : 'Tresolva',
  slug: quickSupport ? 'tresolva-brisk' : 'tresolva',
  version,
  scheme: quickSupport ? undefined : 'zqr',
  orientation: 'default',
  userInterfaceStyle: 'automatic',
  icon: './assets/icon.png',
  platforms: ['android', 'web'],
  android: {
    package: applicationId(),
    // Launchers cut it to their own shapes, so its sign keeps to the middle.
    adaptiveIcon: { foregroundImage: './assets/adaptive-icon.png', backgroundColor: '#1d4ed8' },
    versionCode: versionCode(),
    googleServicesFile: process.env.TRESOLVA_PUSH_CONFIG || undefined,
    permissions: [
      // WebRTC ends the process without it, and doesn't ask for it itself.
      'ACCESS_NETWORK_STATE',
      'CAMERA',
      'RECORD_AUDIO',
      'MODIFY_AUDIO_SETTINGS',
      'POST_NOTIFICATIONS',
    ],
    // Libraries ask for these, but the app only ever adds to the gallery.
    blockedPermissions: [
      'android.permission.READ_EXTERNAL_STORAGE',
      'android.permission.READ_MEDIA_IMAGES',
      'android.permission.READ_MEDIA_VISUAL_USER_SELECTED',
    ],
    intentFilters:
      mailedLinks.length === 0
        ? []
        : [
            {
              action: 'VIEW',
              autoVerify: true,
              category: ['BROWSABLE', 'DEFAULT'],
              data: mailedLinks,
            },
          ],
  },
  web: { output: 'single', bundler: 'metro', favicon: './assets/icon.png' },
  plugins: [
    ['expo-localization', { supportsRTL: true }],
    'expo-camera',
    'expo-font',
    ['expo-media-library', { granularPermissions: [] }],
    'expo-navigation-bar',
    'expo-notifications',
    'expo-screen-orientation',
    'expo-secure-store',
    'expo-status-bar',
    'expo-system-ui',
  ],
  // In a browser, code that several screens share is fetched with them, not with the first screen.
  experiments: { reactCompiler: true, chunking: { mode: 'granular' } },
};

const ownPlugins = [
  withLastingWindow,
  withNoticeIcon,
  withoutOverlays,
  withServiceLabels,
  withStartScreen,
  withWebRTC,
  withReleaseKey,
];

export default withPlainHttp(
  ownPlugins.reduce((made, plugin) => plugin(made), config),
  speaksPlainHttp,
);
