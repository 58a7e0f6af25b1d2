// The browser, presented as a device without a type of its own: the window's size decides.
export const isPhysicalDevice: boolean = true;
export const deviceType: number | null = null;
export const deviceName: string | null = 'Browser';
export const modelName: string | null = null;
export const osVersion: string | null = null;
export const apiLevel: number | null = null;

/** Each browser profile is a device of its own, so there is no hardware number to share. */
export function androidId(): string | null {
  return null;
}
