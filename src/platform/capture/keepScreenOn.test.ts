/*
 * Lets a host and a session overlap, and checks that the screen is let go only when the last of
 * the two has ended.
 */
import { asked } from '../../../tests/unit/ownModules';
import { keepScreenOn } from './keepScreenOn';

test('a session that ends leaves a host its light, though the module knows only on and off', async () => {
  await keepScreenOn('host', true);
  await keepScreenOn('session', true);
  await keepScreenOn('session', false);
  expect(asked('setKeepScreenOn').at(-1)).toBe('setKeepScreenOn true');
  await keepScreenOn('host', false);
  expect(asked('setKeepScreenOn')).toEqual(['setKeepScreenOn false']);
});
