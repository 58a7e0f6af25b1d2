// What a phone says of itself, its key store, its clipboard, its screen's light, and its questions for
// the microphone and the camera.
import { createHash } from 'node:crypto';
import { NativeModulesProxy } from 'expo-modules-core';
import { offerExpoModule, offerModule } from './bridge';

/** The permissions that the user refuses, as in "android.permission.RECORD_AUDIO". */
export const refusedPermissions = new Set<string>();
export const keyStore = new Map<string, string>();

const fresh = () => ({
  clipboard: '',
  /** The app's window. Android may take it away and give another one, which knows nothing of the first. */
  window: { staysLit: false } as { staysLit: boolean; buttons?: string } | null,
});

export const phone = fresh();
export const resetPhone = () => Object.assign(phone, fresh());

export function offerDevice(): void {
  offerModule('PermissionsAndroid', {
    checkPermission: async (name: string) => !refusedPermissions.has(name),
    requestPermission: async (name: string) =>
      refusedPermissions.has(name) ? 'denied' : 'granted',
    shouldShowRequestPermissionRationale: async () => false,
  });
  offerExpoModule('ExpoSecureStore', {
    getValueWithKeyAsync: async (key: string) => keyStore.get(key) ?? null,
    setValueWithKeyAsync: async (value: string, key: string) => void keyStore.set(key, value),
    deleteValueWithKeyAsync: async (key: string) => void keyStore.delete(key),
  });
  offerExpoModule('ExpoCrypto', {
    digestStringAsync: async (_algorithm: string, text: string) =>
      createHash('sha256').update(text).digest('hex'),
  });
  offerExpoModule('ExpoClipboard', {
    getStringAsync: async () => phone.clipboard,
    async setStringAsync(text: string) {
      phone.clipboard = text;
      return true;
    },
  });
  offerKeepAwake();
  offerExpoModule('ExpoNavigationBar', {
    async setStyle(style: string) {
      ownWindow().buttons = style;
    },
    setHidden: async () => {},
  });
  offerExpoModule('ExpoNetwork', {
    getNetworkStateAsync: async () => ({
      type: 'WIFI',
      isConnected: true,
      isInternetReachable: true,
    }),
  });
  // The preset plays a development shell, which an installed app is not.
  Reflect.deleteProperty(NativeModulesProxy, 'ExpoGo');
  offerExpoModule('ExpoDevice', {
    isDevice: true,
    deviceType: 1,
    deviceName: "Robin's phone",
    modelName: 'Phone 8',
    osVersion: '15',
    platformApiLevel: 35,
  });
}

function ownWindow() {
  if (!phone.window) throw new Error('The current activity is no longer available');
  return phone.window;
}

/** It outlives the window, and so does what it remembers. */
function offerKeepAwake(): void {
  const tags = new Set<string>();
  offerExpoModule('ExpoKeepAwake', {
    async activate(tag: string) {
      const window = ownWindow();
      if (tags.size === 0) window.staysLit = true;
      tags.add(tag);
    },
    async deactivate(tag: string) {
      const window = ownWindow();
      if (tags.size === 1 && tags.has(tag)) window.staysLit = false;
      tags.delete(tag);
    },
  });
}
