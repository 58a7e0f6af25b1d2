// Every catalog, by its language's code. All are in memory from the start, so that a language
// switch shows at once.
import ar from './locales/ar.json';
import en from './locales/en.json';
import fr from './locales/fr.json';

export type Catalog = typeof en;

export const CATALOGS: Record<string, Catalog> = { ar, en, fr };
