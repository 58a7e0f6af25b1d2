// Each key gives what is printed on it, wherever it lies.
import { expect, heard, openSession, test } from './session.ts';

const down = (keyCode: number) => ({ type: 'hid', kind: 'key_down', keyCode });
const up = (keyCode: number) => ({ type: 'hid', kind: 'key_up', keyCode });
const typed = (key: string) => ({ type: 'hid', kind: 'key_down', key });

// Where KeyA lies, a French keyboard has a Q. Alone it goes out as the text 'q'; with Control it
// goes as key codes, Control (17) around Q (81), released in reverse order. On the Spanish one
// Quote is a dead key: it sends nothing itself, and KeyE then brings a single 'é'.
for (const [layout, press, messages] of [
  ['fr-FR', ['KeyA', 'Control+KeyA'], [typed('q'), down(17), down(81), up(81), up(17)]],
  ['es-ES', ['Quote', 'KeyE'], [typed('é')]],
] as const) {
  test(`a keyboard with the layout ${layout}`, async ({ page, computer }) => {
    await openSession(page, 'mouseAndKeyboard', { physicalKeyboardLayout: layout });
    for (const keys of press) await page.keyboard.press(keys);
    const keys = async () =>
      (await heard(computer, 'hid')).filter(({ kind }) => String(kind).startsWith('key_'));
    // The whole list is compared, so one key message too many fails as well.
    await expect.poll(keys).toEqual(messages);
  });
}

test('a dead key of the browser’s own layout types nothing but its letter', async ({
  page,
  computer,
}) => {
  await openSession(page, 'mouseAndKeyboard');
  const browser = await page.context().newCDPSession(page);
  for (const [code, key] of [
    ['BracketLeft', 'Dead'],
    ['KeyE', 'ê'],
  ] as const) {
    // Sent through the browser's protocol, because `page.keyboard` types as a US keyboard, which
    // has no key that gives 'Dead'.
    await browser.send('Input.dispatchKeyEvent', { type: 'keyDown', code, key });
    await browser.send('Input.dispatchKeyEvent', { type: 'keyUp', code, key });
  }
  await expect.poll(() => heard(computer, 'hid')).toContainEqual(typed('ê'));
  expect(await heard(computer, 'hid')).not.toContainEqual(down(219));
});
