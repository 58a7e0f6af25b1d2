/*
 * Checks the text shown for a script against exact strings, one case per kind of disguise: turned
 * words, unseen letters, empty pages, wide gaps, piled marks and right-to-left names. The first
 * case guards the opposite, that ordinary code and foreign letters pass unchanged but for their
 * line ends.
 */
import { visibleScript } from './visibleScript';

test.each([
  [
    'as it is',
    'if ($a) {\r\n\tGet-Date\n}\n\n# é 日本 عربي',
    'if ($a) {\n\tGet-Date\n}\n\n# é 日本 عربي',
  ],
  ['a line that a lone return ends', '# never \rRemove-Item C:\\', '# never \nRemove-Item C:\\'],
  ['words turned round', '"\u202Esresu\\"', '"‹U+202E›sresu\\"'],
  [
    'letters that draw nothing',
    'a\u200B\u00AD\u3164\u0000\u{E0041}b\u2028c',
    'a‹U+200B›‹U+00AD›‹U+3164›‹U+0000›‹U+E0041›b‹U+2028›c',
  ],
  [
    'an empty page before the rest',
    `Get-Date${'\n \t'.repeat(200)}\nRemove-Item`,
    'Get-Date\n‹↵ × 200›\nRemove-Item',
  ],
  [
    'long gaps and many unseen letters by their number',
    `Get-Date${'\u00A0\t'.repeat(100)};a${'\u200B'.repeat(9000)}`,
    'Get-Date‹␣ × 200›;a‹U+200B × 9000›',
  ],
  [
    'no pile of marks over the next line',
    `# e${'\u0301'.repeat(90)}`,
    '# e\u0301\u0301\u0301‹U+0301 × 87›',
  ],
  [
    'right-to-left names in their order',
    'copy "\u05D0 \u05D1" "\u05D2" 1',
    'copy "\u05D0 \u05D1\u200E" "\u05D2\u200E" 1',
  ],
])('a script shows %s', (_what, script, shown) => {
  // Compared whole, so a lost or added character fails too. Of 90 accents, three stay on the
  // letter and the other 87 become a count.
  expect(visibleScript(script)).toBe(shown);
});
