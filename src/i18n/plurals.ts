// Catalogs hold two forms of a counted text, `_one` and `_other`. A language whose plural rules know
// more categories uses its `_other` for each of them, rather than a text of another language.
type Texts = { [key: string]: string | Texts };

export function withEveryPlural(texts: Texts, language: string): Texts {
  const categories = new Intl.PluralRules(language).resolvedOptions().pluralCategories;
  if (categories.every((category) => category === 'one' || category === 'other')) return texts;
  const complete = (group: Texts): Texts => {
    const all: Texts = {};
    for (const [key, value] of Object.entries(group)) {
      all[key] = typeof value === 'string' ? value : complete(value);
      if (typeof value !== 'string' || !key.endsWith('_other')) continue;
      const stem = key.slice(0, -'other'.length);
      for (const category of categories) all[stem + category] = group[stem + category] ?? value;
    }
    return all;
  };
  return complete(texts);
}
