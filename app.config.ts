import type { ExpoConfig } from 'expo/config';
import { version } from './package.json';
import { withScreenCapture } from './plugins/withScreenCapture.ts';
import { withServiceLabels } from './plugins/withServiceLabels.ts';
import defaults from './src/build/defaultEndpoints.json';

// One code base, two editions: EXPO_PUBLIC_EDITION is "account" (the default) or "quick-support".
const quickSupport = process.env.EXPO_PUBLIC_EDITION === 'quick-support';

// The links in sign-in mails open the app.
const mailedLinkHosts = [
  process.env.EXPO_PUBLIC_API_URL || defaults.api,
  process.env.EXPO_PUBLIC_SITE_URL || defaults.site,
].map((address) => new URL(address).host);

const config: ExpoConfig = {
  name: quickSupport ? 'Tresolva Brisk' : 'Tresolva',
  slug: quickSupport ? 'tresolva-brisk' : 'tresolva',
  version,
  scheme: 'zqr',
  orientation: 'default',
  userInterfaceStyle: 'automatic',
  icon: './assets/icon.png',
  platforms: ['android', 'web'],
  android: {
    package: quickSupport ? 'com.halvenor.tresolva.brisk' : 'com.halvenor.tresolva',
    adaptiveIcon: { foregroundImage: './assets/icon.png', backgroundColor: '#1d4ed8' },
    permissions: ['CAMERA', 'RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS', 'POST_NOTIFICATIONS'],
    intentFilters: quickSupport
      ? []
      : [
          {
            action: 'VIEW',
            autoVerify: true,
            category: ['BROWSABLE', 'DEFAULT'],
            data: mailedLinkHosts.map((host) => ({
              scheme: 'https',
              host,
              pathPrefix: '/magic-link/app',
            })),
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
  experiments: { reactCompiler: true },
};

export default withServiceLabels(withScreenCapture(config));
