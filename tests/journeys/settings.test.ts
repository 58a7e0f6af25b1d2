// An account in its owner's hands: what is changed in the settings holds at the service.
import { createCanvas } from '@napi-rs/canvas';
import type { Locator, Page } from '@playwright/test';
import { LAB_PROVIDER } from '../../lab/service/assistant.ts';
import { PASSWORD, TECHNICIAN, TWO_STEP } from '../../lab/service/seed.ts';
import { askToConnect, consentPrompt, startSharing } from './host.ts';
import {
  expect,
  expectBriefly,
  expectSignedIn,
  expectSignedOut,
  sendSignIn,
  signIn,
  signOut,
  test,
} from './journey.ts';

const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

async function openSettings(page: Page, email = TECHNICIAN): Promise<void> {
  await signIn(page, email);
  await button(page, 'Settings').click();
}

async function leaveAndSignOut(page: Page): Promise<void> {
  await button(page, 'Back').click();
  await signOut(page);
}

/** As after a look at another app. */
async function leaveAndReturn(page: Page): Promise<void> {
  for (const state of ['hidden', 'visible']) {
    await page.evaluate(`
      Object.defineProperty(document, 'visibilityState', { value: '${state}', configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));`);
  }
}

test('a recovery code of a new second factor opens the account once', async ({ page, context }) => {
  await openSettings(page);
  await button(page, 'Turn on 2FA').click();
  await expect(page.getByText('Setup key')).toBeVisible();
  const mail = await context.newPage();
  await mail.goto('/mail');
  const code = await mail.locator('.code', { hasText: TECHNICIAN }).locator('b').innerText();
  await mail.close();
  await field(page, 'Verification code').fill(code);
  await button(page, 'Confirm and turn on').click();

  await expect(page.getByRole('listitem')).toHaveCount(10);
  const codes = await page.getByRole('listitem').allInnerTexts();
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await expectBriefly(page, 'Copied', () => button(page, 'Copy').click());
  expect(await page.evaluate('navigator.clipboard.readText()')).toBe(codes.join('\n'));
  await button(page, 'I saved my codes').click();
  await expect(page.getByText('Status: On')).toBeVisible();
  await leaveAndSignOut(page);

  const recover = async () => {
    await sendSignIn(page, TECHNICIAN);
    await field(page, 'Verification code').fill(codes[0] ?? '');
    await button(page, 'Verify').click();
  };
  await recover();
  await expectSignedIn(page);
  await signOut(page);
  await recover();
  await expect(page.getByRole('alert')).toContainText('Invalid code');
});

test('a new password signs the other device out, and is the password', async ({
  page,
  anotherPhone,
}) => {
  const other = await anotherPhone();
  await signIn(other);
  await openSettings(page);
  await button(page, 'Password').click();
  await field(page, 'Current password').fill(PASSWORD);
  await field(page, 'New password').fill('Harbour-Light-7');
  await field(page, 'Confirm new password').fill('Harbour-Light-7');
  await button(page, 'Change password').click();
  await expect(page.getByText('Password changed')).toBeVisible();
  expect(await page.evaluate('JSON.stringify(localStorage)')).not.toMatch(/Harbour|Lighthouse/);

  await leaveAndReturn(other);
  await expectSignedOut(other);
  await sendSignIn(other, TECHNICIAN);
  await expect(other.getByRole('alert')).toBeVisible();
  await sendSignIn(other, TECHNICIAN, 'Harbour-Light-7');
  await expectSignedIn(other);

  await button(page, 'My sessions').click();
  const itsLogin = page.getByRole('listitem').last();
  await button(itsLogin, 'Sign out').click();
  await expect(itsLogin).toContainText('Sign out this device?');
  await button(itsLogin, 'Sign out').click();
  await expect(page.getByRole('listitem')).toHaveText([/This device/]);
  await leaveAndReturn(other);
  await expectSignedOut(other);
});

/** More of one colour than of another on white, as a file too long to be sent as it is. */
function logoFile() {
  const canvas = createCanvas(1200, 600);
  const pen = canvas.getContext('2d');
  for (const [color, width] of [
    ['#ffffff', 1200],
    ['#f59e0b', 900],
    ['#7c3aed', 600],
  ] as const) {
    pen.fillStyle = color;
    pen.fillRect(0, 0, width, 600);
  }
  const buffer = Buffer.concat([canvas.toBuffer('image/png'), Buffer.alloc(300_000)]);
  return { name: 'logo.png', mimeType: 'image/png', buffer };
}

test('a logo and its colours go to the organisation that was chosen', async ({
  page,
  lab,
  anotherPhone,
}) => {
  const [first] = lab.world.organizations;
  if (!first) throw new Error('The lab has no organisation.');
  const second = { ...first, id: 'harbour', name: 'Harbour School' };
  first.branding = { logo: null, colorPrimary: null, colorSecondary: null };
  lab.world.organizations.push(second);

  await openSettings(page);
  const branding = page.getByRole('group', { name: 'Organization branding' });
  await button(branding, 'Harbour School').click();
  await expect(field(page, 'Primary color')).toHaveValue('#0f766e');
  const reread = page.waitForResponse(/\/organizations$/);
  await leaveAndReturn(page);
  await reread;

  const picker = page.waitForEvent('filechooser');
  await button(page, 'Choose a logo').click();
  await (await picker).setFiles(logoFile());
  await expect(page.getByText(/^Logo reduced to \d+ KB/)).toBeVisible();
  // The second tap falls where "Remove branding" has just come to lie.
  await button(page, "Use the logo's colors").dblclick();
  await button(page, 'Save').click();
  await expect(page.getByText('Branding saved.')).toBeVisible();
  expect(second.branding).toEqual({
    logo: expect.stringMatching(/^data:image\/webp;base64,UklGR/),
    colorPrimary: '#7c3aed',
    colorSecondary: '#f59e0b',
  });
  expect(first.branding.logo).toBeNull();

  await button(page, 'Back').click();
  await expectSignedIn(page);
  await expect(page.getByText('Harbour School')).toBeVisible();
  await expect(page.locator('img[src^="data:image/webp"]')).toBeAttached();

  const helped = await anotherPhone();
  await askToConnect(page, await startSharing(helped));
  await expect(consentPrompt(helped)).toContainText('Harbour School would like to connect');
  await expect(consentPrompt(helped).locator('img[src^="data:image/webp"]')).toBeAttached();
});

test('a new address counts once the link sent to it is opened', async ({ page, lab }) => {
  await openSettings(page);
  await button(page, 'Email address').click();
  await field(page, 'New email address').fill('robin@tresolva.example');
  await field(page, 'Current password').fill(PASSWORD);
  await page.keyboard.press('Enter');
  await expect(button(page, 'Email address')).toContainText('Link sent');
  expect(lab.world.accountOf(TECHNICIAN)).not.toBeNull();

  await page.goto((await lab.mail.waitFor('robin@tresolva.example')).link ?? '');
  await page.getByRole('link', { name: 'Open Tresolva' }).click();
  await button(page, 'Settings').click();
  await expect(button(page, 'Email address')).toContainText('robin@tresolva.example');
});

test('a deletion that was asked for waits, and can be cancelled', async ({ page, lab }) => {
  const account = lab.world.accountOf(TWO_STEP);
  if (!account) throw new Error('The lab has no such account.');
  account.secondFactor = null;
  await openSettings(page, TWO_STEP);
  await button(page, 'Delete my account').click();
  await button(page.getByRole('dialog'), 'Delete my account').click();
  await field(page, 'Confirm with your password').fill('wrong');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toContainText('Incorrect password.');
  await field(page, 'Confirm with your password').fill(PASSWORD);
  await button(page, 'Delete permanently').click();
  await expect(page.getByRole('dialog')).toContainText(/will be deleted on \w+ \d+, \d{4}/);
  await button(page, 'OK').click();
  await leaveAndSignOut(page);

  await openSettings(page, TWO_STEP);
  await button(page, /^Deletion scheduled for/).click();
  await expect(page.getByRole('dialog')).toContainText('Your account is kept.');
  await button(page, 'OK').click();
  await expect(button(page, 'Delete my account')).toBeVisible();
  expect(account.deleteAfter).toBeNull();
});

test('an AI key is saved with a model that its provider listed, and works', async ({ page }) => {
  await openSettings(page);
  await button(page, 'Choose a provider').click();
  await field(page, 'Search for a provider').fill('other');
  await button(page, 'Other (custom address)').click();
  await field(page, 'API address').fill(LAB_PROVIDER);
  await field(page, 'API key').fill('lab-12345678');
  await button(page, 'Choose a model').click();
  await button(page, 'Lab large').click();
  await button(page, 'Save key').click();
  await button(page, 'Test').click();
  await expect(page.getByText('Successfully connected to model lab-large.')).toBeVisible();
  expect(await page.evaluate('JSON.stringify(localStorage)')).not.toContain('lab-12345678');
});
