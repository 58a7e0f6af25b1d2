// What a viewer tells and shows the person at the remote computer.
import type { Page } from '@playwright/test';
import type { RunningComputer } from '../../lab/computer/startComputer.ts';
import { asList, asObject } from '../../src/common/json.ts';
import { Fingers } from './fingers.ts';
import { expect, heard, openSession, press, test } from './session.ts';

test('a message comes, is seen and answered', async ({ page, computer }) => {
  await openSession(page, 'nothing');
  await computer.change({ chats: false });
  await computer.order({ name: 'chat', text: 'The printer does not answer.' });
  await press(page, 'More');
  await expect(page.getByRole('button', { name: 'Chat' })).toContainText('1');
  await press(page, 'Chat');
  await expect(page.getByText('The printer does not answer.')).toBeInViewport();

  await page.getByRole('textbox', { name: 'Write a message…' }).fill('Switch it off and on again.');
  await press(page, 'Send');
  await expect(page.getByText('Switch it off and on again.')).toBeInViewport();
  await expect
    .poll(() => heard(computer, 'chat'))
    .toEqual([{ type: 'chat', text: 'Switch it off and on again.' }]);
});

test.describe('beside the picture', () => {
  test.use({ viewport: { width: 1180, height: 820 } });

  test('the chat takes the keyboard until the picture is clicked', async ({ page, computer }) => {
    await openSession(page, 'mouseAndKeyboard');
    const notes = async () => (await computer.look()).texts.Notes;
    await press(page, 'Chat');
    await page.keyboard.type('One moment');
    await press(page, 'Send');
    await page.keyboard.type('please');
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    await expect
      .poll(() => heard(computer, 'chat'))
      .toEqual(['One moment', 'please'].map((text) => ({ type: 'chat', text })));
    expect(await notes()).toBe('');
    await page.mouse.click(100, 450);
    await page.keyboard.type('done');
    await expect.poll(notes).toBe('done');
  });
});

test.describe('drawings', () => {
  test.use({ viewport: { width: 1000, height: 600 } });

  test('lie where they were drawn, and each viewer removes only their own', async ({
    page,
    browser,
    baseURL,
    computer,
    fingers,
  }) => {
    const colleague = await browser.newPage({ baseURL, hasTouch: true, locale: 'en-US' });
    await openSession(colleague, 'nothing');
    await openSession(page, 'nothing');
    // The picture is one canvas, and what lies drawn over it another.
    const drawings = (of: Page) => of.locator('canvas').nth(1);
    const pinch = (apart: number) => [
      { x: 500 - apart, y: 300 },
      { x: 500 + apart, y: 300 },
    ];

    await fingers.move(pinch(100), pinch(150));
    await press(page, 'More');
    await press(page, 'Annotate');
    await fingers.move([{ x: 500, y: 300 }], [{ x: 560, y: 300 }], [{ x: 650, y: 300 }]);
    // Half as large again about the middle: 150 points to the right are 100 of the whole picture.
    await expect.poll(() => lastArrow(computer)).toEqual(['0.50 0.50', '0.60 0.50']);
    await expect(drawings(colleague)).toBeVisible();

    await press(colleague, 'More');
    await press(colleague, 'Annotate');
    const drawn = [
      { x: 300, y: 300 },
      { x: 340, y: 320 },
      { x: 400, y: 350 },
    ];
    await new Fingers(colleague).move(...drawn.map((place) => [place]));
    await expect.poll(() => lastArrow(computer)).not.toEqual(['0.50 0.50', '0.60 0.50']);

    await press(page, 'Clear');
    await expect.poll(async () => (await heard(computer, 'annotation')).at(-1)?.kind).toBe('clear');
    await expect(drawings(page)).toBeVisible();
    await press(colleague, 'Clear');
    for (const each of [page, colleague]) await expect(drawings(each)).toHaveCount(0);
    await colleague.close();
  });
});

/** The ends of the arrow that was drawn last, as shares of the computer's screen. */
async function lastArrow(computer: RunningComputer): Promise<string[]> {
  const points = asList((await heard(computer, 'annotation')).at(-1)?.points) ?? [];
  return points.map((point) => {
    const { x, y } = asObject(point) ?? {};
    return [x, y].map((share) => Number(share).toFixed(2)).join(' ');
  });
}
