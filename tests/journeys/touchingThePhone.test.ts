// A technician works on a customer's phone as on their own: with bare fingers.
import type { Page } from '@playwright/test';
import { asList, asObject } from '../../src/common/json.ts';
import {
  askToConnect,
  callsOf,
  consentPrompt,
  fingersOf,
  letIn,
  openTool,
  readPhone,
  signInWith,
  startSharing,
} from './host.ts';
import { expect, test } from './journey.ts';
import { press } from './session.ts';

test.slow();
test.use({ actionTimeout: 30_000 });

const done = async (phone: Page) =>
  (asList((await readPhone(phone)).notes) ?? []).flatMap((note) => {
    const { text, isDone } = asObject(note) ?? {};
    return isDone ? [text] : [];
  });
const scrolled = async (phone: Page) => Number((await readPhone(phone)).scrolled);

test('taps, swipes, scrolls and zooms do on the phone what they show', async ({
  page: viewer,
  anotherPhone,
  lab,
}) => {
  const phone = await anotherPhone();
  const clientId = await startSharing(phone);
  await letIn(viewer, phone, clientId);
  const fingers = fingersOf(viewer, { habits: lab.habits });

  await test.step('a tap presses what the pointer shows', async () => {
    await fingers.tapAt({ x: 240, y: 260 });
    await expect.poll(() => done(phone)).toEqual(['Call the dentist']);
  });

  await test.step('a swipe can be repeated', async () => {
    await fingers.pointAt({ x: 240, y: 800 });
    await press(viewer, 'Cursor');
    for (const _swipe of [1, 2]) {
      const before = await scrolled(phone);
      await fingers.drag({ x: 0, y: -80 });
      await expect.poll(() => scrolled(phone)).toBeGreaterThan(before + 50);
    }
    await press(viewer, 'Drag');
  });

  await test.step("scrolls at the screen's edges stay in the app", async () => {
    await fingers.pointAt({ x: 240, y: 5 });
    await fingers.scroll(300);
    await expect.poll(() => scrolled(phone)).toBe(0);
    await fingers.pointAt({ x: 240, y: 955 });
    await fingers.scroll(-300);
    await expect.poll(() => scrolled(phone)).toBeGreaterThan(100);
    expect((await readPhone(phone)).shows).toBe('notes');
    // A phone goes one step for each message, and a busy browser sends fewer.
    await expect(async () => {
      await fingers.scroll(300);
      await expect.poll(() => scrolled(phone), { timeout: 2000 }).toBe(0);
    }).toPass();
  });

  await test.step('on a magnified picture a tap presses what is in sight', async () => {
    await fingers.spread({ x: 60, y: 200 }, 3);
    await fingers.tapAt({ x: 60, y: 175 });
    await expect.poll(() => done(phone)).toEqual(['Water the plants', 'Call the dentist']);
    await fingers.spread({ x: 60, y: 200 }, 0.2);
  });

  await test.step("the phone's own buttons and edges are the system's", async () => {
    await fingers.tapAt({ x: 240, y: 940 });
    await expect.poll(async () => (await readPhone(phone)).shows).toBe('home');
    await fingers.tapAt({ x: 240, y: 520 });
    await expect.poll(async () => (await readPhone(phone)).shows).toBe('notes');
  });

  const touches = async () =>
    (await callsOf(phone, 'RemoteControl')).filter((call) => /^(tap|swipe) /.test(String(call)));

  await test.step("nobody's finger answers for the phone's user", async () => {
    const before = await touches();
    const stranger = await anotherPhone();
    await signInWith(stranger);
    await askToConnect(stranger, clientId);
    await expect(consentPrompt(phone)).toBeVisible();
    await fingers.tap();
    await viewer.waitForTimeout(500);
    expect(await touches()).toEqual(before);
    await press(phone, 'Decline');
    await fingers.tap();
    await expect.poll(touches).toHaveLength(before.length + 1);
  });

  await test.step("a camera's picture has no buttons, and nothing that was drawn on the screen", async () => {
    const before = await touches();
    await openTool(viewer, 'Annotate');
    await fingers.drag({ x: 0, y: 100 });
    await expect(viewer.locator('canvas')).toBeVisible();
    await press(viewer, 'Close');
    await press(phone, 'Switch to camera');
    await phone.getByRole('dialog').getByRole('button', { name: 'Switch to camera' }).click();
    await expect(viewer.getByText('Camera', { exact: true })).toBeVisible();
    await expect(viewer.locator('canvas')).toBeHidden();
    await fingers.tap();
    await viewer.waitForTimeout(500);
    expect(await touches()).toEqual(before);
  });

  await test.step('one finger moves a magnified picture that has no pointer', async () => {
    const left = async () => (await viewer.locator('video').boundingBox())?.x ?? 0;
    await fingers.spread({ x: 240, y: 480 }, 3);
    await expect.poll(left).toBeLessThan(-100);
    const before = await left();
    await fingers.drag({ x: 60, y: 0 });
    await expect.poll(left).toBeCloseTo(before + 60, 0);
  });
});
