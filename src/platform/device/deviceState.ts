// The phone's state at this moment.
import { BatteryState, getPowerStateAsync } from 'expo-battery';
import * as Device from 'expo-device';
import { getCalendars, getLocales } from 'expo-localization';
import { addNetworkStateListener, getNetworkStateAsync } from 'expo-network';
import type { Battery, DeviceDescription, Network } from './deviceStateTypes';

const BATTERY_STATES: Partial<Record<BatteryState, Battery['state']>> = {
  [BatteryState.UNPLUGGED]: 'unplugged',
  [BatteryState.CHARGING]: 'charging',
  [BatteryState.FULL]: 'full',
};

export function describeDevice(): DeviceDescription {
  return {
    manufacturer: Device.manufacturer,
    modelName: Device.modelName,
    // The library gives the build's fingerprint for a name on many phones.
    osName: 'Android',
    osVersion: Device.osVersion,
    deviceName: Device.deviceName,
    totalMemoryBytes: Device.totalMemory,
    locale: getLocales()[0]?.languageTag ?? null,
    timezone: getCalendars()[0]?.timeZone ?? null,
  };
}

export async function readBattery(): Promise<Battery | null> {
  const { batteryLevel, batteryState } = await getPowerStateAsync();
  return { level: batteryLevel, state: BATTERY_STATES[batteryState] ?? 'unknown' };
}

export async function readNetwork(): Promise<Network | null> {
  const {
    type = 'UNKNOWN',
    isConnected,
    isInternetReachable = null,
  } = await getNetworkStateAsync();
  return { type, isConnected: isConnected === true, isInternetReachable };
}

/** Tells whenever a network has come or changed, also in the background; gives the way to stop. */
export function onNetworkFound(listener: () => void): () => void {
  const subscription = addNetworkStateListener(({ isConnected }) => isConnected && listener());
  return () => subscription.remove();
}
