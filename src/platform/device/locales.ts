// The languages that the device is set to, first choice first.
import { getLocales } from 'expo-localization';
import type { DeviceLocale } from './DeviceLocale';

export function deviceLocales(): DeviceLocale[] {
  return getLocales().map((locale) => ({
    // Before Android 15, `languageCode` has the old codes of Hebrew and Indonesian.
    language: locale.languageTag.split('-')[0] ?? null,
    script: locale.languageScriptCode,
    region: locale.languageRegionCode,
  }));
}
