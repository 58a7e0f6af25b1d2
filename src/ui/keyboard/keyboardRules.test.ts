/*
 * Pins down the arithmetic that the keyboard views share: scroll distances, overlaps, paddings and
 * the log line. The cases lean on the edges, such as values that were not measured, a hidden
 * keyboard and paddings that aren't numbers, where the functions must give 0 or null instead of
 * passing NaN on to a layout.
 */
import {
  basePaddingBottom,
  keyboardDiagLine,
  keyboardOverlap,
  keyboardPadding,
  revealScrollDelta,
  sheetBottomPadding,
} from './keyboardRules';

// The margin of 24 narrows a band of 100 to 600 to 124 to 576, hence 740 - 576 = 164 and 110 - 124
// = -14. The tall field would need 324 for its bottom, but stops at 176, where its top meets 124.
// A band of 100 to 140 would run from 124 to 116, so nothing moves.
test.each([
  ['below the keyboard’s top', 700, 740, 100, 600, 164],
  ['above the band', 110, 150, 100, 600, -14],
  ['in the band', 200, 260, 100, 600, 0],
  ['taller than the band, scrolled to its top only', 300, 900, 100, 600, 176],
  ['no band left between the margins', 300, 340, 100, 140, 0],
  ['not measured', Number.NaN, 740, 100, 600, 0],
])('reveals a field %s', (_case, fieldTop, fieldBottom, bandTop, bandBottom, delta) => {
  expect(revealScrollDelta(fieldTop, fieldBottom, bandTop, bandBottom)).toBe(delta);
});

test('a covered sheet is padded by what its safe area doesn’t keep free already', () => {
  const overlap = keyboardOverlap(800, 500);
  expect(overlap).toBe(300);
  expect(keyboardPadding(overlap, 34)).toBe(266);
  expect(keyboardPadding(20, 34)).toBe(0);
  // An inset that isn't finite counts as 0, so the whole overlap is padded.
  expect(keyboardPadding(overlap, Number.NaN)).toBe(300);
  expect(keyboardOverlap(800, null)).toBe(0);
  expect(keyboardOverlap(400, 500)).toBe(0);
});

// The more specific padding wins: `paddingBottom`, then `paddingVertical`, then `padding`. A
// percentage can't be added to, so both functions give null for it.
test.each([
  [{ paddingBottom: 16, padding: 4 }, 16, { paddingBottom: 40 }],
  [{ paddingVertical: 8, padding: 4 }, 8, { paddingBottom: 32 }],
  [{ padding: 4 }, 4, { paddingBottom: 28 }],
  [undefined, 0, { paddingBottom: 24 }],
  [{ paddingBottom: '10%' as const }, null, null],
])('the bottom padding of %j is %s; a safe area of 24 adds to it', (style, base, sheet) => {
  expect(basePaddingBottom(style)).toBe(base);
  expect(sheetBottomPadding(style, 24)).toEqual(sheet);
  expect(sheetBottomPadding(style, 0)).toBeNull();
});

test('the log line marks what was not measured', () => {
  expect(keyboardDiagLine('chat', 'hide', { overlap: 0, bottomInset: 33.6, padding: 0 })).toBe(
    '[kbd] chat hide screenY=- kbH=- kbTop=- viewY=- viewH=- overlap=0 bottomInset=34 padding=0',
  );
});
