import { gridFor, loadTerminalCtor, makeEmulator, shownText, writeInPieces } from './emulator';

test.each([
  [411.4, 866, 53, 27],
  [290.4, 866, 37, 27],
  [40, 150, 20, 6],
])('a window of %d × %d holds %d columns and %d rows', (width, height, cols, rows) => {
  expect(gridFor({ width, height })).toEqual({ cols, rows });
});

test.each([
  ['a letter across two writes', `${'\r'.repeat(4095)}é`, 'é'],
  ['lines cleared with blanks', 'a  \r\n    \r\n  ', 'a'],
  ['a repeat', 'a\x1b[3b', 'aaaa'],
  [
    'repeats without end',
    [...'bIZLMST'].map((end) => `a\x1b[2147483647${end}`).join(''),
    'aaaaaaa',
  ],
])('shows %s', async (_, output, shown) => {
  const Emulator = await loadTerminalCtor();
  if (!Emulator) throw new Error('There is no emulator.');
  const emulator = makeEmulator(Emulator, { cols: 20, rows: 6 });
  await new Promise<void>((read) =>
    writeInPieces(emulator, new TextEncoder().encode(output), read),
  );
  expect(shownText(emulator)).toBe(shown);
  emulator.dispose();
});
