import { gridFor } from './emulator';

test.each([
  [411.4, 866, 53, 27],
  [290.4, 866, 37, 27],
  [40, 150, 20, 6],
])('a window of %d × %d holds %d columns and %d rows', (width, height, cols, rows) => {
  expect(gridFor({ width, height })).toEqual({ cols, rows });
});
