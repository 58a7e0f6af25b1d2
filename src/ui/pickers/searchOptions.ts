// Which options a search leaves: those whose label holds the text, or whose code begins with it.
export function searchOptions<Option extends { code: string; label: string }>(
  options: readonly Option[],
  search: string,
): readonly Option[] {
  const text = search.trim().toLowerCase();
  if (!text) return options;
  return options.filter(
    ({ code, label }) => label.toLowerCase().includes(text) || code.toLowerCase().startsWith(text),
  );
}
