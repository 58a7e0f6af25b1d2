// Everything that can lie over the remote picture at once: on a phone held either way, nothing hides
// anything else.
import type { Page } from '@playwright/test';
import { stopTime } from './journey.ts';
import { expect, openSession, test } from './session.ts';

for (const viewport of [
  { width: 390, height: 844 },
  { width: 844, height: 390 },
]) {
  test.describe(`${viewport.width} points wide`, () => {
    test.use({ viewport });

    test('banners, figures, a notice and the drawing tools find room', async ({ page }) => {
      await page.clock.install();
      await openSession(page, 'nothing');
      const use = async (name: string) => {
        const tool = page.getByRole('button', { name, exact: true });
        if (!(await tool.isVisible())) await page.getByRole('button', { name: 'More' }).tap();
        await tool.tap();
      };
      await use('Stats');
      await expect(page.getByRole('group', { name: 'Host stats' })).toBeInViewport({ ratio: 1 });
      for (const name of ['Mic', 'Quality', 'Restrict']) await use(name);
      await expect(page.getByText('FPS cap')).toBeVisible();
      // The notice would go by itself.
      await stopTime(page);
      for (const name of ['Paste', 'Annotate']) await use(name);
      for (const text of ['Host stats', 'FPS cap', 'Clipboard disabled by your restricted mode']) {
        await expect(page.getByText(text)).toBeVisible();
      }
      await expect(async () => {
        // Each piece finds its place a moment after it has been measured.
        await page.clock.runFor(20);
        expect(await overlaps(page)).toEqual([]);
      }).toPass({ timeout: 20_000 });
    });
  });
}

/** The pairs, by their texts, of which one covers a part of the other. */
async function overlaps(page: Page): Promise<string[]> {
  const all = page.locator('[role="status"], [role="group"], [role="toolbar"]');
  const seen = await all.evaluateAll((elements) =>
    elements.map((element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect();
      return { name: element.textContent || element.ariaLabel, left, right, top, bottom };
    }),
  );
  expect(seen.length).toBeGreaterThan(6);
  return seen.flatMap((one, index) =>
    seen
      .slice(index + 1)
      .filter(
        (other) =>
          one.left < other.right &&
          other.left < one.right &&
          one.top < other.bottom &&
          other.top < one.bottom,
      )
      .map((other) => `${one.name} / ${other.name}`),
  );
}
