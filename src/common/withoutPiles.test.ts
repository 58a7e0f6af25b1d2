import { withoutPiles } from './withoutPiles';

test('marks that pile up go, those of a language stay', () => {
  expect(withoutPiles(`a${'\u0301\u0302'.repeat(50_000)}b`)).toBe(`a${'\u0301\u0302'.repeat(5)}b`);
  for (const word of ['Việt', 'שָּׁלוֹם', 'ကျွန်ုပ်', 'བསྒྲུབས']) expect(withoutPiles(word)).toBe(word);
});
