// From sign-in to a text on the remote computer, with bare hands and then with a mouse and a keyboard.
import { attach, expect, openSession, test } from './session.ts';

test('a technician types into a remote text field', async ({ page, computer, fingers }) => {
  const notes = async () => (await computer.look()).texts.Notes;
  await openSession(page, 'nothing');

  await test.step('by touch and soft keyboard', async () => {
    const { places } = await computer.look();
    await fingers.tapAt(places.Notes);
    await page.getByRole('button', { name: 'Keyboard' }).tap();
    await expect(page.locator('input:focus, textarea:focus')).toBeAttached();
    await page.keyboard.type('helo');
    await page.keyboard.press('Backspace');
    await page.keyboard.type('lo');
    await expect.poll(notes).toBe('hello');

    // A Korean keyboard joins letters, and moves the last one on to the next syllable.
    const keyboard = await page.context().newCDPSession(page);
    for (const text of ['ㅎ', '하', '한', '하나']) {
      const end = { selectionStart: text.length, selectionEnd: text.length };
      await keyboard.send('Input.imeSetComposition', { text, ...end });
    }
    await keyboard.send('Input.insertText', { text: '하나' });
    await expect.poll(notes).toBe('hello하나');
    for (const _letter of '하나') await page.keyboard.press('Backspace');
    await expect.poll(notes).toBe('hello');
  });

  await test.step('with a mouse and a physical keyboard', async () => {
    await attach(page, true);
    await page.mouse.dblclick(120, 400);
    await page.keyboard.press('End');
    await page.keyboard.type(' again');
    await expect.poll(notes).toBe('hello again');
  });
});
