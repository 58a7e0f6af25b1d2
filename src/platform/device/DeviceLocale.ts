// A language that the device is set to, in its parts.
export type DeviceLocale = {
  language: string | null;
  script: string | null;
  region: string | null;
};
