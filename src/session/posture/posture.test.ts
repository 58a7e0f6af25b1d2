/*
 * Checks the pure rules of the posture: how a host's report is merged into the viewer's own
 * choice, and which notice explains a blocked action.
 */
import { filesBlockedNoticeKey, reconcilePosture } from './posture';

const FREE = { viewOnly: false, permLevel: 'full' } as const;
const WATCHING = { ...FREE, viewOnly: true };
const RESTRICTED = { ...FREE, permLevel: 'no_files_clipboard' } as const;

// Each row gives the current posture, the report, the posture after it and the two flags for
// repeating a choice. In the first, true || false keeps view-only, and the explicit false asks for
// the repeat; a field the report leaves out asks for none.
test.each([
  ['cannot end view-only', WATCHING, { viewOnly: false }, WATCHING, true, false],
  ['can begin it', FREE, { viewOnly: true }, WATCHING, false, false],
  ['cannot lift a restriction', RESTRICTED, { permLevel: 'full' }, RESTRICTED, false, true],
  ['can restrict', FREE, { permLevel: 'no_files_clipboard' }, RESTRICTED, false, false],
  ['leaves what it does not name', WATCHING, { permLevel: 'full' }, WATCHING, false, false],
] as const)('a host %s', (_what, current, reported, next, reaffirmViewOnly, reaffirmPermLevel) => {
  expect(reconcilePosture(current, reported)).toEqual({
    next,
    reaffirmViewOnly,
    reaffirmPermLevel,
  });
});

// With both limits set, viewOnly is looked at first.
test('a blocked action names view-only before the restriction', () => {
  expect(filesBlockedNoticeKey({ ...RESTRICTED, viewOnly: true }, 'clipboard')).toBe(
    'permLevel.clipboardBlockedByViewOnly',
  );
  // Without a second argument the question is about files.
  expect(filesBlockedNoticeKey(RESTRICTED)).toBe('permLevel.filesBlockedByRestriction');
  expect(filesBlockedNoticeKey(FREE)).toBeNull();
});
