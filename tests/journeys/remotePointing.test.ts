// Where bare fingers and a mouse lead on the remote computer, whose own user moves the mouse as well.
import { expect, heard, openSession, press, test } from './session.ts';

test('fingers tap, drag, scroll and magnify where the pointer shows', async ({
  page,
  computer,
  fingers,
}) => {
  await openSession(page, 'nothing');
  // Asked afresh at each use, since windows move and a place read earlier may no longer be right.
  const places = async () => (await computer.look()).places;
  const presses = async () => (await computer.look()).presses;

  await fingers.tapAt((await places())['Press here']);
  await expect.poll(presses).toMatchObject({ 'Press here': { left: 1 } });

  // Scrolling acts on what lies under the pointer, so the pointer goes to the list first.
  await fingers.pointAt((await places()).Deliveries);
  await fingers.scroll(150);
  await expect.poll(async () => (await computer.look()).firstRows.Deliveries).toBeGreaterThan(3);

  await test.step('a window goes along with the button held down', async () => {
    const { Notes: before = { x: 0, y: 0 } } = await places();
    // Its title lies so far above the middle of its text.
    await fingers.pointAt({ x: before.x, y: before.y - 280 });
    // This makes the next drag hold the button down, and pressing Drag at the end of the step lets
    // it go again.
    await press(page, 'Cursor');
    await fingers.drag({ x: 0, y: 60 });
    // 60 points of the finger are far more pixels on the remote screen. The test asks for a clear
    // move, not for an exact distance.
    await expect.poll(async () => (await places()).Notes?.y).toBeGreaterThan(before.y + 200);
    await press(page, 'Drag');
  });

  await test.step('a small button is magnified first', async () => {
    const button = (await places())['Copy a text'];
    await fingers.spread(button, 3);
    await fingers.tapAt(button);
    await expect.poll(presses).toMatchObject({ 'Copy a text': { left: 1 } });
  });
});

test.describe('a mouse', () => {
  // In a square of 1000 points the picture of 1920 × 1080 is 1000 wide and 562.5 high, with 218.75
  // left free above and below. The middle, (500, 500), is therefore (960, 540) on the computer.
  test.use({ viewport: { width: 1000, height: 1000 } });

  test('points at the very place that it is over', async ({ page, computer }) => {
    await openSession(page, 'mouseAndKeyboard');
    const pointer = async () => (await computer.look()).pointer;
    await page.mouse.move(500, 500);
    await expect.poll(pointer).toMatchObject({ x: 960, y: 540 });
    // Beside the picture it is at the picture's edge.
    await page.mouse.move(500, 100);
    // A height of 100 lies above the picture's top at 218.75, so y is held at 0 instead of going
    // negative, while x still follows.
    await expect.poll(pointer).toMatchObject({ x: 960, y: 0 });
  });
});

test('after a fast drag, the first tap on a button counts', async ({ page, fingers }) => {
  await openSession(page, 'nothing');
  const more = page.getByRole('button', { name: 'More', exact: true });
  // Each tap must switch the button exactly once. A tap that is swallowed, or counted twice,
  // breaks the sequence of true, false, true.
  for (const opens of ['true', 'false', 'true']) {
    // The last step covers 100 points at once, after 20 in the first, so the finger is still fast
    // when it lifts.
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
    // 400 points downwards make one message of -1200, three for each point.
    const once = [{ type: 'hid', kind: 'mouse_wheel', delta: -1200 }];
    await expect.poll(wheel).toEqual(once);

    const pinch = (apart: number) => [
      { x: 500 - apart, y: 300 },
      { x: 500 + apart, y: 300 },
    ];
    // The fingers go from 200 to 300 points apart, which is 1.5 times, so the picture grows from
    // 1000 to 1500 wide.
    await fingers.move(pinch(100), pinch(150));
    const picture = page.locator('canvas');
    await expect.poll(async () => (await picture.boundingBox())?.width).toBeCloseTo(1500, 0);
    const before = await picture.boundingBox();
    // The same gesture as before now shifts the picture down.
    await fingers.move(down(100), down(500));
    await expect.poll(async () => (await picture.boundingBox())?.y).toBeGreaterThan(before?.y ?? 0);
    // Read only after the picture has moved: the list still holds just the first message, so the
    // second gesture did not scroll as well.
    expect(await wheel()).toEqual(once);
  });
});
