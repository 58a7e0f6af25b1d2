// What the page fetches after it has opened may come late, or not at all.
import { chooseLanguage, expect, signIn, test } from './journey.ts';

/**
 * The German texts are a script of their own, known by its file name: "de-", then word characters,
 * then ".js".
 */
const GERMAN = /\/de-\w+\.js$/;

test.describe('on a German phone', () => {
  test.use({ locale: 'de-DE' });

  test('the app opens without waiting for its texts, and takes them when they come', async ({
    page,
  }) => {
    let deliver = () => {};
    // A promise runs its function at once, so `deliver` is already the real release when the route
    // is set up.
    const held = new Promise<void>((resolve) => {
      deliver = resolve;
    });
    await page.route(GERMAN, (route) => held.then(() => route.continue()));
    // By default `goto` waits for the load event, which the held script could keep back. 'commit'
    // returns as soon as the answer begins to arrive.
    await page.goto('/', { waitUntil: 'commit' });
    // While the German texts are held, the French ones stand in for them.
    await expect(page.getByRole('button', { name: 'Se connecter', exact: true })).toBeVisible();
    deliver();
    await expect(page.getByText('Deutsch')).toBeVisible();
  });
});

test('a language that can’t be fetched says so, and can be chosen again', async ({ page }) => {
  // Only the first request fails. Choosing the language a second time therefore has to fetch
  // again, and gets through.
  await page.route(GERMAN, (route) => route.abort(), { times: 1 });
  await page.goto('/');
  await chooseLanguage(page, 'Deutsch');
  await expect(page.getByText('Connection error. Check your network.')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  await chooseLanguage(page, 'Deutsch');
  await expect(page.getByRole('button', { name: 'Anmelden', exact: true })).toBeVisible();
});

test('a screen that can’t be fetched says so, can be left, and comes on Retry', async ({
  page,
}) => {
  // Without `times`, each attempt fails until the `unroute` below. Leaving and coming back thus
  // shows the error again, and Retry is pressed only when the fetch can succeed.
  await page.route(/SettingsScreen/, (route) => route.abort());
  await signIn(page);
  await page.getByRole('button', { name: 'Settings' }).click();
  await expect(page.getByText('Connection error. Check your network.')).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'Settings' }).click();
  await expect(page.getByText('Connection error. Check your network.')).toBeVisible();
  await page.unroute(/SettingsScreen/);
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
});
