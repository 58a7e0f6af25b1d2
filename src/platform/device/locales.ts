// The languages that the device is set to, first choice first.
import { getLocales } from 'expo-localization';
import type { DeviceLocale } from './DeviceLocale';

export function deviceLocales(): DeviceLocale[] {
  return getLocales().map((locale) => ({
    language: locale.languageCode,
    script: locale.languageScriptCode,
    region: locale.languageRegionCode,
  }));
}
