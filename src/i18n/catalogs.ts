// Every catalog, by its language's code. All are part of the app, so that a language switch shows at
// once; each is evaluated when it is first asked for, so that the app opens without reading them all.
import type en from './locales/en.json';

export type Catalog = typeof en;

const FILES: Record<string, () => Catalog> = {
  ar: () => require('./locales/ar.json'),
  de: () => require('./locales/de.json'),
  en: () => require('./locales/en.json'),
  fi: () => require('./locales/fi.json'),
  fr: () => require('./locales/fr.json'),
  he: () => require('./locales/he.json'),
  ko: () => require('./locales/ko.json'),
  pl: () => require('./locales/pl.json'),
  ta: () => require('./locales/ta.json'),
  th: () => require('./locales/th.json'),
  ur: () => require('./locales/ur.json'),
};

export const CATALOG_CODES: readonly string[] = Object.keys(FILES);

export function catalogAtHand(code: string): Catalog | undefined {
  return FILES[code]?.();
}

/** A phone has them all at hand. */
export async function fetchCatalog(_code: string): Promise<void> {}
