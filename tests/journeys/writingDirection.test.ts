import { expect, test } from './journey.ts';

test.use({ locale: 'ar' });

test('an Arabic phone switched to English turns round after a restart', async ({ page }) => {
  const direction = () => page.evaluate(() => document.documentElement.dir);
  await page.goto('/');
  await expect(page.getByRole('button', { name: 'تسجيل الدخول', exact: true })).toBeVisible();
  expect(await direction()).toBe('rtl');

  await page.getByRole('button', { name: 'لغة الواجهة' }).click();
  await page.getByRole('button', { name: 'English' }).click();
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  expect(await direction()).toBe('rtl');

  const restart = page.getByRole('button', { name: 'Restart now' });
  await Promise.all([page.waitForEvent('load'), restart.click()]);
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  await expect(restart).toBeHidden();
  expect(await direction()).toBe('ltr');
});
