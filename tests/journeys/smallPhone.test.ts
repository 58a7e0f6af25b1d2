import type { Locator, Page } from '@playwright/test';
import { NEIGHBOUR } from '../../lab/service/seed.ts';
import { expect, signIn, test } from './journey.ts';
import { openSession, press, test as session } from './session.ts';

const SCREEN = { width: 360, height: 640 };
test.use({ viewport: SCREEN });
session.use({ viewport: SCREEN });

/** Lays a keyboard over the page. The window keeps its height, as on Android: so no "resize" is told,
 * by which react-native-web would make it lower. */
async function coverByKeyboard(page: Page, height: number): Promise<void> {
  await page.evaluate((visible) => {
    Object.defineProperty(window.visualViewport, 'height', { configurable: true, value: visible });
    window.visualViewport?.dispatchEvent(new Event('scroll'));
  }, SCREEN.height - height);
}

async function lowerEdge(part: Locator): Promise<number | null> {
  const box = await part.boundingBox();
  return box && box.y + box.height;
}

test('under two banners a small phone still reaches its machines', async ({ lab, page }) => {
  const release = { platform: 'mobile', variant: 'main', latest: '9.0.0', minimum: '1.0.0' };
  lab.hands.next('GET', '/releases/latest', { json: { ...release, url: 'https://example.org' } });
  lab.hands.next('GET', '/organizations', {
    status: 403,
    json: { code: 'SECOND_FACTOR_REQUIRED' },
  });
  await signIn(page);
  await expect(page.getByRole('status').filter({ has: page.getByRole('button') })).toHaveCount(2);
  for (const name of [/^PC 2 /, /^Connect$/]) {
    const button = page.getByRole('button', { name });
    await button.scrollIntoViewIfNeeded();
    await expect(button).toBeInViewport({ ratio: 0.5 });
  }
});

test.describe('on its side', () => {
  test.use({ viewport: { width: SCREEN.height, height: SCREEN.width } });

  test('why a signed-in user meets the sign-in form is told in sight', async ({ page }) => {
    await signIn(page);
    await page.route('**/auth/refresh', (call) => call.abort());
    await page.reload();
    await expect(page.getByText(/^No connection/)).toBeInViewport({ ratio: 1 });
  });
});

test('why a password was refused is told in sight, also above a keyboard', async ({ page }) => {
  await signIn(page);
  await page.getByRole('textbox', { name: 'Manual entry' }).fill(NEIGHBOUR.clientId);
  await page.getByRole('button', { name: 'Use unattended access' }).click();
  const password = page.getByRole('textbox', { name: 'Unattended access password' });
  for (const keyboard of [0, 270]) {
    await password.fill(`wrong above ${keyboard}`);
    await coverByKeyboard(page, keyboard);
    // The panel slides until the field stands clear of the keyboard, and its button with it.
    const clear = SCREEN.height - keyboard - 24;
    await expect.poll(() => lowerEdge(password)).toBeLessThanOrEqual(clear);
    await page.getByRole('button', { name: 'Connect', exact: true }).click();
    const refusal = page.getByRole('alert');
    await expect(refusal).toContainText('Incorrect unattended access password.');
    await expect.poll(() => lowerEdge(refusal)).toBeLessThanOrEqual(SCREEN.height - keyboard);
  }
});

session('the keyboard hides neither the new folder’s name nor its button', async ({ page }) => {
  await openSession(page, 'nothing');
  await press(page, 'More');
  await press(page, 'Files');
  await press(page, 'New folder');
  const name = page.getByRole('textbox', { name: 'Folder name' });
  await name.fill('Scans of today');
  await coverByKeyboard(page, 270);
  for (const part of [name, page.getByRole('button', { name: 'Create', exact: true })]) {
    await expect.poll(() => lowerEdge(part)).toBeLessThanOrEqual(SCREEN.height - 270);
  }
});
