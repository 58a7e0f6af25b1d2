// Every catalog, by its language's code. A page comes with the first two languages, and fetches
// another one when it is wanted: together they would weigh more than all the rest of the app.
import { LANGUAGES } from './languages';
import type en from './locales/en.json';

export type Catalog = typeof en;

declare const require: {
  (file: string): Catalog;
  /** The bundler's way to make each file of a folder a download of its own. */
  context(
    folder: string,
    deep: boolean,
    names: RegExp,
    mode: 'lazy',
  ): (name: string) => Promise<{ default: Catalog }>;
};

/** Each is evaluated when it is first asked for. French also shows while another language is late. */
const BUILT_IN: Record<string, () => Catalog> = {
  en: () => require('./locales/en.json'),
  fr: () => require('./locales/fr.json'),
};
const fetched = new Map<string, Catalog>();

export const CATALOG_CODES: readonly string[] = LANGUAGES.map(({ code }) => code);

export function catalogAtHand(code: string): Catalog | undefined {
  return BUILT_IN[code]?.() ?? fetched.get(code);
}

export async function fetchCatalog(code: string): Promise<void> {
  if (catalogAtHand(code) || !CATALOG_CODES.includes(code)) return;
  const files = require.context('./locales', false, /\.json$/, 'lazy');
  fetched.set(code, (await files(`./${code}.json`)).default);
}
