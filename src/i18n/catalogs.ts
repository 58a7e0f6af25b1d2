// Every catalog, by its language's code. All are part of the app, so that a language switch shows at
// once; each is evaluated when it is first asked for, so that the app opens without reading them all.
import type en from './locales/en.json';

export type Catalog = typeof en;

const FILES: Record<string, () => Catalog> = {
  af: () => require('./locales/af.json'),
  am: () => require('./locales/am.json'),
  ar: () => require('./locales/ar.json'),
  bg: () => require('./locales/bg.json'),
  bn: () => require('./locales/bn.json'),
  ca: () => require('./locales/ca.json'),
  cs: () => require('./locales/cs.json'),
  da: () => require('./locales/da.json'),
  de: () => require('./locales/de.json'),
  el: () => require('./locales/el.json'),
  en: () => require('./locales/en.json'),
  es: () => require('./locales/es.json'),
  eu: () => require('./locales/eu.json'),
  fa: () => require('./locales/fa.json'),
  fi: () => require('./locales/fi.json'),
  fil: () => require('./locales/fil.json'),
  fr: () => require('./locales/fr.json'),
  gl: () => require('./locales/gl.json'),
  ha: () => require('./locales/ha.json'),
  he: () => require('./locales/he.json'),
  hi: () => require('./locales/hi.json'),
  hr: () => require('./locales/hr.json'),
  hu: () => require('./locales/hu.json'),
  id: () => require('./locales/id.json'),
  it: () => require('./locales/it.json'),
  ja: () => require('./locales/ja.json'),
  ko: () => require('./locales/ko.json'),
  lt: () => require('./locales/lt.json'),
  lv: () => require('./locales/lv.json'),
  ms: () => require('./locales/ms.json'),
  nb: () => require('./locales/nb.json'),
  nl: () => require('./locales/nl.json'),
  pl: () => require('./locales/pl.json'),
  pt: () => require('./locales/pt.json'),
  ro: () => require('./locales/ro.json'),
  ru: () => require('./locales/ru.json'),
  sk: () => require('./locales/sk.json'),
  sr: () => require('./locales/sr.json'),
  sv: () => require('./locales/sv.json'),
  sw: () => require('./locales/sw.json'),
  ta: () => require('./locales/ta.json'),
  te: () => require('./locales/te.json'),
  th: () => require('./locales/th.json'),
  tr: () => require('./locales/tr.json'),
  uk: () => require('./locales/uk.json'),
  ur: () => require('./locales/ur.json'),
  vi: () => require('./locales/vi.json'),
  yo: () => require('./locales/yo.json'),
  'zh-TW': () => require('./locales/zh-TW.json'),
  zh: () => require('./locales/zh.json'),
};

export const CATALOG_CODES: readonly string[] = Object.keys(FILES);

export function catalogAtHand(code: string): Catalog | undefined {
  return FILES[code]?.();
}

/** A phone has them all at hand. */
export async function fetchCatalog(_code: string): Promise<void> {}
