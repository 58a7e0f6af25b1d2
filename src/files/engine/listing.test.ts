import { type FileInfo, isListingSentinel, sortFiles } from './listing';

const ENTRIES = (
  [
    ['scan 10', 5, 3],
    ['Zoo/', 0, 9],
    ['été', 9, 1],
    ['Scan 9', 5, 3],
    ['archive/', 7, 2],
    ['never measured', 0, 0],
  ] as const
).map(
  ([name, size, modified]): FileInfo => ({
    name,
    path: name,
    size,
    modified,
    is_directory: name.endsWith('/'),
    is_hidden: false,
    is_system: false,
    is_readonly: false,
    extension: null,
  }),
);

test.each([
  [undefined, undefined, 'archive/, Zoo/, été, never measured, Scan 9, scan 10'],
  ['name', 'desc', 'Zoo/, archive/, scan 10, Scan 9, never measured, été'],
  ['size', 'asc', 'archive/, Zoo/, Scan 9, scan 10, été, never measured'],
  ['size', 'desc', 'archive/, Zoo/, été, Scan 9, scan 10, never measured'],
  ['modified', 'asc', 'archive/, Zoo/, été, Scan 9, scan 10, never measured'],
] as const)('by %s, %s: %s', (key, direction, order) => {
  const names = sortFiles(ENTRIES, key, direction).map(({ name }) => name);
  expect(names.join(', ')).toBe(order);
});

test('a path that names no folder', () => {
  const paths = ['  ', ':drives:', ':my-net_2:', 'C:', ':drives', '::'];
  expect(paths.filter(isListingSentinel)).toEqual(['  ', ':drives:', ':my-net_2:']);
});
