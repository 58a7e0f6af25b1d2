// The order of languages in pickers: the pinned ones, then the others by their English names.
import { CATALOG_CODES } from './catalogs';
import { getLanguage } from './languages';

const PINNED_LANGUAGES: readonly string[] = ['fr', 'en'];

export function orderLanguagesForPicker(
  codes: readonly string[],
  englishName: (code: string) => string,
): string[] {
  const pinned = PINNED_LANGUAGES.filter((code) => codes.includes(code));
  const others = codes.filter((code) => !PINNED_LANGUAGES.includes(code));
  others.sort(
    (a, b) => englishName(a).localeCompare(englishName(b), 'en') || a.localeCompare(b, 'en'),
  );
  return [...pinned, ...others];
}

/** Sorting wakes the engine's collator, which is slow to start: only an open picker reads this. */
export const AVAILABLE_LANGUAGES: readonly string[] = orderLanguagesForPicker(
  CATALOG_CODES,
  (code) => getLanguage(code)?.englishName ?? code,
);
