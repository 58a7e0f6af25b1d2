/*
 * Rows 10, 20 and 30 high have their tops at 0, 10, 30 and 60; a row that ends exactly at `from`
 * is already out of sight.
 */
import { rowsInSight, rowTops } from './rowsInSight';

test.each([
  [[10, 20, 30], 0, 10, [0, 2]],
  [[10, 20, 30], 10, 29, [1, 2]],
  [[10, 20, 30], -50, -1, [0, 0]],
  [[10, 20, 30], -50, 5, [0, 1]],
  [[10, 20, 30], 59, 200, [2, 3]],
  [[10, 20, 30], 60, 200, [3, 3]],
  [[], 0, 100, [0, 0]],
])('of rows %j, those from %i to %i are %j', (heights, from, to, [first, end]) => {
  expect(rowsInSight(rowTops(heights), from, to)).toEqual({ first, end });
});
