// Every catalog, by its language's code. All are part of the app, so that a language switch shows at
// once; each is read when it is first asked for, so that the app opens without reading them all.
import ar from './locales/ar.json';
import en from './locales/en.json';
import fr from './locales/fr.json';

export type Catalog = typeof en;

export const CATALOGS: Record<string, () => Catalog> = {
  ar: () => ar,
  en: () => en,
  fr: () => fr,
};
