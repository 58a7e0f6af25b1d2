// Three people on one phone: each with rights of their own, and the last with all that came before.
import type { Page } from '@playwright/test';
import { callsOf, fingersOf, letIn, openTool, readPhone, startSharing } from './host.ts';
import { expect, expectBriefly, test } from './journey.ts';
import { attach, press } from './session.ts';

test.slow();

/** Runs in a viewer's page before the app: `sayAnyway` gets past the app's own restraint. */
function offerRawChannel(): void {
  const { createDataChannel } = RTCPeerConnection.prototype;
  RTCPeerConnection.prototype.createDataChannel = function (label, options) {
    const channel = createDataChannel.call(this, label, options);
    const sayAnyway = (message: object) => channel.send(JSON.stringify(message));
    if (label === 'hid') Object.assign(window, { sayAnyway });
    return channel;
  };
}

test('one controls, one only watches, and a third comes late', async ({
  page: first,
  anotherPhone,
}) => {
  const phone = await anotherPhone();
  const clientId = await startSharing(phone);
  const watcher = await anotherPhone();
  await watcher.addInitScript(offerRawChannel);
  await letIn(first, phone, clientId);
  await letIn(watcher, phone, clientId);

  await test.step('only the one who controls the phone types on it', async () => {
    await openTool(watcher, 'View only');
    await expect(phone.getByText('1 viewer (view only)')).toBeVisible();
    await expect(first.getByText("View only — your input isn't sent")).toBeHidden();
    await watcher.evaluate("sayAnyway({ type: 'hid', kind: 'key_down', key: 'x' })");
    await expectBriefly(phone, 'I only watch', () =>
      watcher.evaluate("sayAnyway({ type: 'chat', text: 'I only watch' })"),
    );
    await attach(first, true);
    await first.keyboard.type('yes');
    await expect.poll(async () => (await readPhone(phone)).draft).toBe('yes');
    await attach(first, false);
  });

  await test.step('the screen is hidden, turned and drawn on', async () => {
    await openTool(first, 'Black screen');
    await expect(watcher.getByText('Host screen hidden')).toBeVisible();
    await phone.evaluate('tresolva.play.turnPhone()');
    await openTool(watcher, 'Annotate');
    await fingersOf(watcher).move([{ x: 150, y: 430 }], [{ x: 200, y: 450 }], [{ x: 260, y: 470 }]);
    await expect(first.locator('canvas')).toBeVisible();
  });

  const late = await anotherPhone();
  await test.step('the third finds it all, with full rights', async () => {
    await letIn(late, phone, clientId);
    await expect(late.getByText('Host screen hidden')).toBeVisible();
    await expect(late.locator('canvas')).toBeVisible();
    await expect(late.getByText("View only — your input isn't sent")).toBeHidden();
  });

  await test.step('taps hit the turned screen, whoever was there when it turned', async () => {
    for (const [viewer, x] of [
      [late, 800],
      [first, 600],
    ] as const) {
      await fingersOf(viewer, { screen: { width: 960, height: 480 } }).tapAt({ x, y: 260 });
      await expect
        .poll(async () => (await readPhone(phone)).mark)
        .toMatchObject({ x: expect.closeTo(x, -1), y: expect.closeTo(260, -1) });
    }
  });

  await test.step('who leaves takes only their own along', async () => {
    await watcher.close();
    await expect(phone.getByText('1 viewer (view only)')).toBeHidden({ timeout: 30_000 });
    await expect(late.locator('canvas')).toHaveCount(0);
    await press(first, 'Quit');
    await expect(late.getByText('Host screen hidden')).toBeVisible();
    await press(late, 'Quit');
    await expect(phone.getByText('Online, waiting for a connection')).toBeVisible();
    await expect
      .poll(async () => (await callsOf(phone, 'ScreenPrivacy')).at(-1))
      .toBe('setMasked false');
  });
});

/** For how many milliseconds the page has worked. Unlike a clock, this is no longer on a busy machine. */
async function watchWork(page: Page): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN);
  };
}

test("a viewer's flood of messages doesn't hold Stop back", async ({
  page: viewer,
  anotherPhone,
}) => {
  const phone = await anotherPhone();
  await viewer.addInitScript(offerRawChannel);
  await letIn(viewer, phone, await startSharing(phone));
  const stop = await phone.getByRole('button', { name: 'Stop sharing' }).elementHandle();
  const worked = await watchWork(phone);
  const before = await worked();
  await viewer.evaluate(`for (let line = 1; line <= 4000; line += 1) {
    sayAnyway({ type: 'chat', text: 'Do not touch anything! ' + line });
  }`);
  // Like a finger's tap, this one waits for whatever the page is busy with.
  await stop?.evaluate((button) => (button as HTMLElement).click());
  const spent = (await worked()) - before;
  expect(spent).toBeLessThan(500);
  await expect(phone.getByRole('heading', { name: 'Ready', exact: true })).toBeVisible();
});

test('what a viewer writes hides neither that somebody is in nor the way to Stop', async ({
  page: viewer,
  anotherPhone,
}) => {
  const phone = await anotherPhone();
  await viewer.addInitScript(offerRawChannel);
  await letIn(viewer, phone, await startSharing(phone));
  await press(phone, 'Back');
  await press(phone, 'Settings');
  // The system's notice that somebody is in lies over everything, until it is wiped away.
  const notice = phone.getByRole('button', { name: /connected to this phone/ });
  await notice.evaluateAll((cards) => {
    for (const card of cards) card.remove();
  });
  await viewer.evaluate("sayAnyway({ type: 'chat', text: 'Being updated: do not touch!' })");
  await expect(phone.getByRole('alert')).toContainText('do not touch!');
  // A click waits until nothing covers its button; this message stays for five seconds.
  await phone.getByRole('button', { name: 'Open sharing for this phone' }).click({ timeout: 3000 });
  await press(phone, 'Stop sharing');
  await expect(phone.getByRole('heading', { name: 'Ready', exact: true })).toBeVisible();
});
