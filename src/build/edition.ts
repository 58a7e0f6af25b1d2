// Which edition this build is, and what it calls itself.
import Constants from 'expo-constants';

export const IS_QUICKSUPPORT: boolean = process.env.EXPO_PUBLIC_EDITION === 'quick-support';
export const APP_DISPLAY_NAME: string = IS_QUICKSUPPORT ? 'Tresolva Brisk' : 'Tresolva';
/** The build that the store distributes sends its users to the store for updates. */
export const IS_PLAY_CHANNEL: boolean = process.env.EXPO_PUBLIC_CHANNEL === 'play';
export const APP_VERSION: string = Constants.expoConfig?.version ?? '0.0.0';

/** The app's project at the push service, which hands out this device's push token. */
export const PUSH_PROJECT_ID: string = process.env.EXPO_PUBLIC_PUSH_PROJECT_ID ?? '';

/** The name under which the store and Android know the app. */
export const APPLICATION_ID: string = Constants.expoConfig?.android?.package ?? '';
