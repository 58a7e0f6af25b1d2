import { expect, signIn, test as journey, show } from './journey.ts';
import { askToConnect, consentPrompt, letIn, startSharing } from './host.ts';
import { heard, openSession, press, test } from './session.ts';
const shot = (page: any, name: string) => page.screenshot({ path: `/tmp/b33/${name}.png` });
const texts = async (page: any) => (await page.locator('body').innerText()).replace(/\s+/g, ' ').slice(0, 260);

journey('lost screen and a cut viewer', async ({ page: phone, lab, anotherPhone, network }) => {
  journey.setTimeout(240_000);
  const id = await startSharing(phone, {});
  const viewer = await anotherPhone();
  await letIn(viewer, phone, id);
  const request = lab.signalling.log.entries.find(({ event }) => event === 'connection:request');
  const viewerId = JSON.stringify(request).match(/v-[\w-]+/)?.[0] ?? '';
  await phone.evaluate('tresolva.play.endScreenCapture()');
  await expect(viewer.getByText('The phone must allow screen sharing again')).toBeVisible();
  for (const [name, cut, ms] of [
    ['viewer line 3s', () => network.cut(viewerId), 3000],
    ['phone signalling', () => lab.signalling.cut(id), 700],
    ['viewer line 12s', () => network.cut(viewerId), 12000],
  ] as const) {
    const mend = cut();
    await viewer.waitForTimeout(ms);
    console.log(name, 'during:', await texts(viewer));
    mend();
    for (const at of [1, 3, 8, 12]) {
      await viewer.waitForTimeout(at * 1000);
      console.log(name, at, await texts(viewer));
    }
    await shot(viewer, 'lost-' + name.replaceAll(' ', '-'));
    await shot(phone, 'lostphone-' + name.replaceAll(' ', '-'));
  }
});

test('revoked elsewhere with a key held', async ({ page, lab, computer }) => {
  await openSession(page, 'mouseAndKeyboard');
  await page.keyboard.down('Shift');
  await expect.poll(async () => (await heard(computer, 'hid')).filter((i) => i.kind === 'key_down').length).toBe(1);
  const token = await page.evaluate(() => Object.entries(localStorage).find(([k]) => k.includes('access_token'))?.[1]);
  const reply = await page.evaluate(async (t) => (await fetch('/api/auth/logout-all', { method: 'POST', headers: { Authorization: `Bearer ${t}`, 'Content-Type': 'application/json' }, body: '{}' })).status, token);
  console.log('logout all', reply, String(token).slice(0, 10));
  await page.waitForTimeout(2000);
  console.log(await texts(page));
  console.log((await heard(computer, 'hid')).map((i) => JSON.stringify(i)).join(' '));
  const { heldKeys } = (await computer.look()) as any;
  console.log('held', heldKeys);
});
