import { readdirSync, readFileSync } from 'node:fs';
import { chooseLanguage, expect, test } from './journey.ts';

const LOCALES = 'src/i18n/locales';
const RIGHT_TO_LEFT = ['ar', 'fa', 'he', 'ur'];
const REGIONAL = { 'zh-Hant-HK': 'zh-TW', 'pt-BR': 'pt', 'nb-NO': 'nb' };

const codes = readdirSync(LOCALES).map((file) => file.replace('.json', ''));
const signInLabel = (code: string): string =>
  JSON.parse(readFileSync(`${LOCALES}/${code}.json`, 'utf8')).login.submit;

const devices = [...codes.map((code) => [code, code] as const), ...Object.entries(REGIONAL)];

test('a device opens in its own language, and in its direction', async ({ page, lab }) => {
  test.setTimeout(devices.length * 10_000);
  // One browser plays them all, wiped in between: a new one would compile the app each time.
  const device = await page.context().newCDPSession(page);
  const userAgent = await page.evaluate(() => navigator.userAgent);
  for (const [locale, code] of devices) {
    await test.step(locale, async () => {
      await device.send('Emulation.setUserAgentOverride', { userAgent, acceptLanguage: locale });
      await page.goto('/');
      await expect(
        page.getByRole('button', { name: signInLabel(code), exact: true }),
      ).toBeVisible();
      const root = page.locator('html');
      await expect(root).toHaveAttribute('lang', code);
      await expect(root).toHaveAttribute('dir', RIGHT_TO_LEFT.includes(code) ? 'rtl' : 'ltr');
      // A page of the lab, so that the app stores nothing more.
      await page.goto('/mail');
      await device.send('Storage.clearDataForOrigin', { origin: lab.url, storageTypes: 'all' });
    });
  }
});

test('a chosen language shows at once, and is the first thing seen next time', async ({ page }) => {
  const german = page.getByRole('button', { name: signInLabel('de'), exact: true });
  await page.goto('/');
  await page.getByRole('button', { name: 'Interface language' }).click();
  // As a screen reader does, in the middle of the first thing that it finds.
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).first().click();
  await expect(page.getByRole('dialog')).toBeHidden();
  await chooseLanguage(page, 'Deutsch');
  await expect(german).toBeVisible();

  await page.reload();
  await page.getByRole('textbox').first().waitFor();
  expect(await german.isVisible()).toBe(true);
});
