// What the device says of itself.
import * as Application from 'expo-application';
import * as Device from 'expo-device';

export const isPhysicalDevice: boolean = Device.isDevice;
/** 0 unknown, 1 phone, 2 tablet; other numbers are other kinds of device. */
export const deviceType: number | null = Device.deviceType;
export const deviceName: string | null = Device.deviceName;
export const modelName: string | null = Device.modelName;
export const osVersion: string | null = Device.osVersion;
/** Android's API level. */
export const apiLevel: number | null = Device.platformApiLevel;

export function androidId(): string | null {
  return Application.getAndroidId();
}
