// A language that the device is set to, in its parts, and what devices mean by them.
export type DeviceLocale = {
  language: string | null;
  script: string | null;
  region: string | null;
};

const RENAMED = new Map([
  ['iw', 'he'],
  ['in', 'id'],
  ['no', 'nb'],
  ['tl', 'fil'],
]);

const TRADITIONAL_CHINESE_REGIONS = ['TW', 'HK', 'MO'];

/** Devices still use old codes for some languages. */
export const presentLanguageCode = (code: string): string => RENAMED.get(code) ?? code;

/** Of a device whose language is Chinese: a script decides before the region does. */
export function isTraditionalChinese({ script, region }: Omit<DeviceLocale, 'language'>): boolean {
  if (script) return script === 'Hant';
  return TRADITIONAL_CHINESE_REGIONS.includes((region ?? '').toUpperCase());
}
