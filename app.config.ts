import type { ExpoConfig } from 'expo/config';
import { version } from './package.json';

// One code base, two editions: EXPO_PUBLIC_EDITION is "account" (the default) or "quick-support".
const quickSupport = process.env.EXPO_PUBLIC_EDITION === 'quick-support';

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
  },
  web: { output: 'single', bundler: 'metro', favicon: './assets/icon.png' },
  experiments: { reactCompiler: true },
  extra: { supportsRTL: true },
};

export default config;
