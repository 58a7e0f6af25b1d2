// What a browser tells of the device that it runs on, which is little.
import { deviceName } from './deviceFacts';
import type { Battery, DeviceDescription, Network } from './deviceStateTypes';

/**
 * Both are optional, since not every browser has them.
 */
declare global {
  interface Navigator {
    /** In gibibytes, roughly. */
    deviceMemory?: number;
    getBattery?(): Promise<{ level: number; charging: boolean }>;
  }
}

export function describeDevice(): DeviceDescription {
  return {
    manufacturer: null,
    modelName: null,
    osName: null,
    osVersion: null,
    deviceName,
    totalMemoryBytes: navigator.deviceMemory ? navigator.deviceMemory * 2 ** 30 : null,
    locale: navigator.language,
    timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
  };
}

export async function readBattery(): Promise<Battery | null> {
  const battery = await navigator.getBattery?.();
  if (!battery) return null;
  const { level, charging } = battery;
  if (!charging) return { level, state: 'unplugged' };
  // The browser has no word for full: on the charger, a level of 0.8 is "charging" and 1 is
  // "full".
  return { level, state: level < 1 ? 'charging' : 'full' };
}

export async function readNetwork(): Promise<Network | null> {
  const { onLine } = navigator;
  // Being online only means that there is some network, so whether the internet can be reached
  // stays unknown.
  return { type: onLine ? 'UNKNOWN' : 'NONE', isConnected: onLine, isInternetReachable: null };
}

/**
 * Fires when the browser comes back online, not when it changes networks while connected. The same
 * listener added twice is called once, and the first stop ends both.
 */
export function onNetworkFound(listener: () => void): () => void {
  addEventListener('online', listener);
  return () => removeEventListener('online', listener);
}
