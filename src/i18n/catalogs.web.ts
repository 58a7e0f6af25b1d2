// Every catalog, by its language's code. A page comes with the first two languages, and fetches
// another one when it is wanted: together they would weigh more than all the rest of the app.
import { LANGUAGES } from './languages';
import en from './locales/en.json';
import fr from './locales/fr.json';

export type Catalog = typeof en;

/** The bundler's way to make each file of a folder a download of its own. */
declare const require: {
  context(
    folder: string,
    deep: boolean,
    names: RegExp,
    mode: 'lazy',
  ): (name: string) => Promise<{ default: Catalog }>;
};

const BUILT_IN: Record<string, () => Catalog> = { en: () => en, fr: () => fr };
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
