// What a device can tell of its own state; null is what it doesn't know.

export type DeviceDescription = {
  manufacturer: string | null;
  modelName: string | null;
  osName: string | null;
  osVersion: string | null;
  deviceName: string | null;
  totalMemoryBytes: number | null;
  locale: string | null;
  timezone: string | null;
};

/** `level` runs from 0 to 1, and is negative when it is unknown. */
export type Battery = { level: number; state: 'unknown' | 'unplugged' | 'charging' | 'full' };

export type Network = { type: string; isConnected: boolean; isInternetReachable: boolean | null };
