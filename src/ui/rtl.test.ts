/*
 * Tests alignment, mirrored icons and letter spacing. Only `isLayoutRtl` is replaced, so that a
 * test can turn the layout round; the platform's real `MIRRORS_TEXT_ALIGN` stays in force.
 */
import { isLayoutRtl } from '#/platform/window/layoutDirection';
import {
  directionalIconStyle,
  endAlign,
  inputStartStyle,
  startAlign,
  textEndStyle,
  textStartStyle,
  trackingFor,
} from './rtl';

jest.mock('#/platform/window/layoutDirection', () => ({
  ...jest.requireActual('#/platform/window/layoutDirection'),
  isLayoutRtl: jest.fn(() => false),
}));

test('Android turns plain texts round itself; inputs and arrows are turned here', () => {
  // A function, so that the styles are computed anew after the layout has turned.
  const seen = () => [textStartStyle(), textEndStyle(), inputStartStyle()].map((s) => s.textAlign);
  expect(seen()).toEqual(['left', 'right', 'left']);
  expect(directionalIconStyle('chevron-forward')).toBeUndefined();

  jest.mocked(isLayoutRtl).mockReturnValue(true);
  expect(seen()).toEqual(['left', 'right', 'right']);
  expect(directionalIconStyle('chevron-forward')).toEqual({ transform: [{ scaleX: -1 }] });
  expect(directionalIconStyle('log-out-outline')).toBeDefined();
  expect(directionalIconStyle('chevron-down')).toBeUndefined();
  expect([startAlign('input', false), endAlign('input', true)]).toEqual(['left', 'left']);
});

// Region and case are dropped before the lookup, as "fa-IR" and "AR" show. Hebrew also runs from
// right to left, but its letters don't touch, so it keeps its spacing.
test.each([
  ['fa-IR', 0],
  ['AR', 0],
  ['ur', 0],
  ['he', -0.5],
  ['en', -0.5],
])('letters of %s are spaced by %d', (language, spacing) => {
  expect(trackingFor(language, -0.5)).toBe(spacing);
});
