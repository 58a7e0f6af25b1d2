import { terminalLandscapeKeyboardLayout } from './TerminalPanel';

test.each([
  [900, 400, true, { sideInset: 56, height: '100%' }],
  [900, 400, false, { sideInset: 0, height: '82%' }],
  [400, 900, true, { sideInset: 0, height: '82%' }],
])('the terminal in a window of %i by %i, keyboard open: %s', (width, height, open, layout) => {
  expect(terminalLandscapeKeyboardLayout({ width, height, keyboardOpen: open })).toEqual(layout);
});
