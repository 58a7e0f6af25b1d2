// The languages and the time zone that the device is set to, first choice first.
import { getCalendars, getLocales } from 'expo-localization';

export type DeviceLocale = {
  language: string | null;
  script: string | null;
  region: string | null;
};

export function deviceLocales(): DeviceLocale[] {
  return getLocales().map((locale) => ({
    language: locale.languageCode,
    script: locale.languageScriptCode,
    region: locale.languageRegionCode,
  }));
}

export function deviceTimeZone(): string | null {
  return getCalendars()[0]?.timeZone ?? null;
}
