// Where a mouse and two fingers lead on the remote computer.
import { expect, heard, openSession, test } from './session.ts';

test.describe('a mouse', () => {
  test.use({ viewport: { width: 1000, height: 1000 } });

  test('points at the very place that it is over', async ({ page, computer }) => {
    await openSession(page, 'mouseAndKeyboard');
    const pointer = async () => (await computer.look()).pointer;
    await page.mouse.move(500, 500);
    await expect.poll(pointer).toMatchObject({ x: 960, y: 540 });
    // Beside the picture it is at the picture's edge.
    await page.mouse.move(500, 100);
    await expect.poll(pointer).toMatchObject({ x: 960, y: 0 });
  });
});

test('after a fast drag, the first tap on a button counts', async ({ page, fingers }) => {
  await openSession(page, 'nothing');
  const more = page.getByRole('button', { name: 'More', exact: true });
  for (const opens of ['true', 'false', 'true']) {
    await fingers.move([{ x: 300, y: 200 }], [{ x: 280, y: 200 }], [{ x: 180, y: 200 }]);
    await more.tap();
    await expect(more).toHaveAttribute('aria-pressed', opens);
  }
});

test.describe('two fingers', () => {
  test.use({ viewport: { width: 1000, height: 600 } });

  test('scroll, and move the picture once it is zoomed', async ({ page, computer, fingers }) => {
    await openSession(page, 'nothing');
    const wheel = async () =>
      (await heard(computer, 'hid')).filter(({ kind }) => kind === 'mouse_wheel');
    const down = (y: number) => [
      { x: 400, y },
      { x: 500, y },
    ];

    await fingers.move(down(100), down(500));
    const once = [{ type: 'hid', kind: 'mouse_wheel', delta: -1200 }];
    await expect.poll(wheel).toEqual(once);

    const pinch = (apart: number) => [
      { x: 500 - apart, y: 300 },
      { x: 500 + apart, y: 300 },
    ];
    await fingers.move(pinch(100), pinch(150));
    const picture = page.locator('canvas');
    await expect.poll(async () => (await picture.boundingBox())?.width).toBeCloseTo(1500, 0);
    const before = await picture.boundingBox();
    await fingers.move(down(100), down(500));
    await expect.poll(async () => (await picture.boundingBox())?.y).toBeGreaterThan(before?.y ?? 0);
    expect(await wheel()).toEqual(once);
  });
});
