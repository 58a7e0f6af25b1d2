import { withoutPiles } from './withoutPiles';

test('marks that pile up go, those of a language stay', () => {
  const marks = '\u0301\u0302'.repeat(5);
  for (const between of ['', '\u200E', '\u2060', '\x07', '\uFEFF']) {
    expect(withoutPiles(`a${`${marks}${between}`.repeat(10_000)}b`)).toBe(`a${marks}b`);
  }
  const family = '\u{1F468}\u{1F3FD}\u200D\u{1F469}\u{1F3FD}\u200D\u{1F467}';
  const scotland = '\u{1F3F4}\u{E0067}\u{E0062}\u{E0073}\u{E0063}\u{E0074}\u{E007F}';
  const words = ['Việt', 'שָּׁלוֹם', 'ကျွန်ုပ်', 'བསྒྲུབས', 'ཧྐྵྨླྺྼྻྂ', 'हिन्दी', 'ที่นี่', family, scotland];
  for (const text of [...words, '\r\n\t'.repeat(10)]) expect(withoutPiles(text)).toBe(text);
});
