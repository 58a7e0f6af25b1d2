import { openSession, press, test } from './session.ts';

test('end', async ({ page, computer }) => {
  await page.setViewportSize({ width: 360, height: 640 });
  await openSession(page, 'nothing');
  await press(page, 'More');
  await computer.order({ name: 'endSessions' });
  await page.waitForTimeout(1000);
  await page.screenshot({ path: '/tmp/b-shots/end.png' });
  const order = [];
  for (let i = 0; i < 40; i++) {
    await page.keyboard.press('Tab');
    order.push(
      await page.evaluate(() => {
        const e = document.activeElement;
        const r = e?.getBoundingClientRect();
        const top = r && document.elementFromPoint(r.x + r.width / 2, r.y + r.height / 2);
        return (
          (e?.getAttribute('aria-label') ?? e?.tagName) +
          (top && e?.contains(top) ? '' : ' (covered)')
        );
      }),
    );
  }
  console.log(order.join(' | '));
});
