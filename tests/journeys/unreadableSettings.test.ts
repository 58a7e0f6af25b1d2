import { expect, test } from './journey.ts';

const SETTINGS = 'zqr_app_settings_v1';

test('storage that refuses to be read once costs no preference', async ({ page }) => {
  await page.goto('/');
  await page.evaluate(([key, settings]) => localStorage.setItem(key, settings), [
    SETTINGS,
    JSON.stringify({ theme: 'system', videoFit: 'cover', language: 'fr' }),
  ] as const);
  await page.addInitScript(
    "window.tresolva = { moods: { secureStorage: { mood: 'fails', failures: 1 } } }",
  );
  await page.reload();
  await page.getByRole('button', { name: 'Langue' }).click();
  await page.getByRole('button', { name: 'English' }).click();
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();

  const stored = () =>
    page.evaluate((key) => JSON.parse(localStorage.getItem(key) ?? ''), SETTINGS);
  await expect.poll(stored).toMatchObject({
    theme: 'system',
    videoFit: 'cover',
    language: 'en',
  });
});
