/*
 * Drives the counter with times passed in by hand, so the result doesn't hang on a real clock.
 */
import { createFpsCounter } from './fpsCounter';

test('the tick that ends a second belongs to it', () => {
  const onFps = jest.fn();
  const counter = createFpsCounter(onFps);
  // Ten ticks, at 0 to 900, stay inside the window; the one at 1000 is the eleventh.
  for (let at = 0; at < 1000; at += 100) counter.tick(at);
  expect(onFps).not.toHaveBeenCalled();
  counter.tick(1000);
  expect(onFps.mock.calls).toEqual([[11]]);
  counter.tick(1100);
  // Counting began anew at 1000, so only 1100 and 2000 are in the second report.
  counter.tick(2000);
  expect(onFps.mock.calls).toEqual([[11], [2]]);
});
