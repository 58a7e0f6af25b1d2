import { brandTint, parseHexColor } from './brandTint';

test.each([
  ['#ABC', { alpha: 0.12, borderColor: '#aabbcc', backgroundColor: 'rgba(170, 187, 204, 0.12)' }],
  [' bbbbbb ', { alpha: 0.12 }],
  ['#bcbcbc', { alpha: 0.1 }],
  ['#000', { alpha: 0.12 }],
])('the colour %s tints with %j', (color, tint) => {
  expect(brandTint(color)).toMatchObject(tint);
});

test.each(['#', '1234', '#12345', 'red', '', null])('%s is no colour', (text) => {
  expect(parseHexColor(text)).toBeNull();
});
