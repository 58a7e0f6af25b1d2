// Every catalog, by its language's code. All are part of the app, so that a language switch shows at
// once; each is evaluated when it is first asked for, so that the app opens without reading them all.
import type en from './locales/en.json';

export type Catalog = typeof en;

const FILES: Record<string, () => Catalog> = {
  am: () => require('./locales/am.json'),
  ar: () => require('./locales/ar.json'),
  bn: () => require('./locales/bn.json'),
  cs: () => require('./locales/cs.json'),
  de: () => require('./locales/de.json'),
  en: () => require('./locales/en.json'),
  es: () => require('./locales/es.json'),
  fi: () => require('./locales/fi.json'),
  fr: () => require('./locales/fr.json'),
  ha: () => require('./locales/ha.json'),
  he: () => require('./locales/he.json'),
  hi: () => require('./locales/hi.json'),
  hu: () => require('./locales/hu.json'),
  ja: () => require('./locales/ja.json'),
  ko: () => require('./locales/ko.json'),
  nl: () => require('./locales/nl.json'),
  pl: () => require('./locales/pl.json'),
  pt: () => require('./locales/pt.json'),
  ru: () => require('./locales/ru.json'),
  sw: () => require('./locales/sw.json'),
  ta: () => require('./locales/ta.json'),
  th: () => require('./locales/th.json'),
  ur: () => require('./locales/ur.json'),
  vi: () => require('./locales/vi.json'),
  zh: () => require('./locales/zh.json'),
};

export const CATALOG_CODES: readonly string[] = Object.keys(FILES);

export function catalogAtHand(code: string): Catalog | undefined {
  return FILES[code]?.();
}

/** A phone has them all at hand. */
export async function fetchCatalog(_code: string): Promise<void> {}
