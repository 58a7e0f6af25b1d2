/*
 * Pins down how paths are displayed and compared, and which folder names are accepted or proposed.
 * The tables pair an input with its exact result, and pure functions are called throughout, so the
 * cases do not depend on their order.
 */
import { firstFreeFolderName, folderNameProblem } from './folderNames';
import { displayPath, samePanelPath } from './panelPaths';

// Only the first colon ends the volume's name, so "primary:Docs/a:b.txt" keeps its second one. An
// address that cannot be decoded, or has nothing after the colon, comes back whole.
test.each([
  ['\\\\?\\C:\\Users', 'C:\\Users'],
  ['\\\\?\\UNC\\server\\share', '\\\\server\\share'],
  ['C:\\bill\u202Efdp.exe', 'C:\\billfdp.exe'],
  ['content://p/tree/primary%3ADocs%2F', 'Docs'],
  ['content://p/tree/primary%3ADocs/document/primary%3ADocs%2Fa%3Ab.txt?x', 'Docs/a:b.txt'],
  ['content://p/tree/primary%3A', 'content://p/tree/primary%3A'],
  ['content://p/tree/%E0', 'content://p/tree/%E0'],
  ['content://p/1', 'content://p/1'],
])('%s reads %s', (path, text) => {
  expect(displayPath(path)).toBe(text);
});

test('two spellings of a folder are one folder', () => {
  expect(samePanelPath('\\\\?\\C:\\Users\\Robin', ' c:/USERS/robin/')).toBe(true);
  expect(samePanelPath('C:\\Users', 'C:\\Users\\Robin')).toBe(false);
});

// "a:b?." breaks several rules but reports the colon, the first forbidden character. The names
// mapped to null lie just outside a rule, such as 255 characters or "COM10".
test.each<readonly [string, object | null]>([
  ['  ', { kind: 'empty' }],
  ['x'.repeat(256), { kind: 'tooLong' }],
  ['a:b?.', { kind: 'forbiddenChar', char: ':' }],
  ['a\tb', { kind: 'control' }],
  ['a\u009fb', { kind: 'control' }],
  ['a.', { kind: 'trailingDotOrSpace' }],
  ['a ', { kind: 'trailingDotOrSpace' }],
  ['Con.txt', { kind: 'reserved', name: 'Con' }],
  ['COM1 .txt', { kind: 'reserved', name: 'COM1' }],
  ...['x'.repeat(255), 'COM10', 'CONSOLE', ' con', 'été 😀'].map((name) => [name, null] as const),
])('the folder name %j', (name, problem) => {
  expect(folderNameProblem(name)).toEqual(problem);
});

test('the proposed name is one that Windows would not take for an existing one', () => {
  expect(firstFreeFolderName('New', ['new.', 'NEW (2)', 'New (4)'])).toBe('New (3)');
  const longest = 'x'.repeat(255);
  expect(firstFreeFolderName(longest, [longest])).toBe(longest);
});
