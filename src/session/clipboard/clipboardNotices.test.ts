/*
 * Tests both decisions as plain functions, without a session or a screen. Strings serve as images,
 * since imageAfterSave only compares what it is given.
 */
import { clipboardToastKey, imageAfterSave } from './clipboardNotices';

test('only a paste that left is called sent', () => {
  expect(clipboardToastKey({ kind: 'text', value: 'x', sent: true })).toBe(
    'session.clipboard.sent',
  );
  expect(clipboardToastKey({ kind: 'text', value: 'x', sent: false })).toBe('errors.network');
  expect(clipboardToastKey({ kind: 'text', value: '', sent: false })).toBe(
    'session.clipboard.empty',
  );
});

test('a clipboard image goes only once it is saved', () => {
  expect(imageAfterSave('old', 'old', true)).toBeNull();
  expect(imageAfterSave('old', 'old', false)).toBe('old');
  // The newer image came while the old one was being saved.
  expect(imageAfterSave('new', 'old', true)).toBe('new');
});
