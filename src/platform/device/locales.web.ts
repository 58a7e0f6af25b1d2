// The languages that the browser is set to, first choice first.
import type { DeviceLocale } from './DeviceLocale';

export function deviceLocales(): DeviceLocale[] {
  return navigator.languages.map((tag) => {
    const [language = null, ...rest] = tag.split('-');
    return {
      language,
      script: rest.find((part) => /^[a-z]{4}$/i.test(part)) ?? null,
      region: rest.find((part) => /^([a-z]{2}|\d{3})$/i.test(part)) ?? null,
    };
  });
}
