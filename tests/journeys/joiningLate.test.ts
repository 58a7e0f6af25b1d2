// Who joins a session late sees what was drawn, but not where somebody pointed.
import type { Page } from '@playwright/test';
import { signIn } from './journey.ts';
import { expect, heard, openSession, press, test } from './session.ts';

test.use({ viewport: { width: 1000, height: 600 } });

/** Which of the two colours lies over the picture. */
function drawnColors(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const drawings = document.querySelectorAll('canvas')[1];
    if (!drawings) return [];
    const { width, height } = drawings;
    const { data } = drawings.getContext('2d')?.getImageData(0, 0, width, height) ?? { data: [] };
    const found = new Set<string>();
    for (let at = 0; at < data.length; at += 4) {
      if ((data[at + 3] ?? 0) <= 100) continue;
      const [red = 0, , blue = 0] = data.slice(at, at + 3);
      found.add(red > blue ? 'red' : 'blue');
    }
    return [...found].sort();
  });
}

test('a colleague who comes later sees the arrow and no laser', async ({
  page,
  browser,
  baseURL,
  computer,
  fingers,
}) => {
  await openSession(page, 'nothing');
  await press(page, 'More');
  await press(page, 'Annotate');
  await fingers.move([{ x: 300, y: 300 }], [{ x: 360, y: 300 }], [{ x: 450, y: 300 }]);
  await press(page, 'Laser pointer');
  await page.getByRole('button', { name: 'Color' }).nth(3).click();
  await fingers.move([{ x: 600, y: 200 }], [{ x: 620, y: 200 }]);
  await expect.poll(async () => (await heard(computer, 'annotation')).at(-1)?.kind).toBe('laser');

  const colleague = await browser.newPage({ baseURL, hasTouch: true, locale: 'en-US' });
  await signIn(colleague);
  await colleague.getByRole('button', { name: /^Lab computer/ }).click();
  await expect.poll(() => drawnColors(colleague)).toEqual(['red']);
  await press(page, 'Clear');
  await expect.poll(() => drawnColors(colleague)).toEqual([]);
  await colleague.close();
});
