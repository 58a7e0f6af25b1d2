// The order of languages in pickers: the pinned ones, then the others by their English names.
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
