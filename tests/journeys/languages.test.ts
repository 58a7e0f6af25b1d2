import { readdirSync, readFileSync } from 'node:fs';
import { chooseLanguage, expect, test } from './journey.ts';

const LOCALES = 'src/i18n/locales';
const RIGHT_TO_LEFT = ['ar', 'fa', 'he', 'ur'];
const REGIONAL = { 'zh-Hant-HK': 'zh-TW', 'pt-BR': 'pt', 'nb-NO': 'nb' };

const codes = readdirSync(LOCALES).map((file) => file.replace('.json', ''));
const signInLabel = (code: string): string =>
  JSON.parse(readFileSync(`${LOCALES}/${code}.json`, 'utf8')).login.submit;

const devices = [...codes.map((code) => [code, code] as const), ...Object.entries(REGIONAL)];

test('a device opens in its own language, and in its direction', async ({ browser, lab }) => {
  test.setTimeout(devices.length * 15_000);
  for (const [locale, code] of devices) {
    await test.step(locale, async () => {
      const page = await browser.newPage({ locale });
      await page.goto(lab.url);
      await expect(
        page.getByRole('button', { name: signInLabel(code), exact: true }),
      ).toBeVisible();
      const root = page.locator('html');
      await expect(root).toHaveAttribute('lang', code);
      await expect(root).toHaveAttribute('dir', RIGHT_TO_LEFT.includes(code) ? 'rtl' : 'ltr');
      await page.close();
    });
  }
});

test('a chosen language shows at once, and is the first thing seen next time', async ({ page }) => {
  const german = page.getByRole('button', { name: signInLabel('de'), exact: true });
  await page.goto('/');
  await chooseLanguage(page, 'Deutsch');
  await expect(german).toBeVisible();

  await page.reload();
  await page.getByRole('textbox').first().waitFor();
  expect(await german.isVisible()).toBe(true);
});
