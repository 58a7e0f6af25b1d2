// What a technician takes home from a session: the inventory, and scripts for the next one.
import { expect, heard, openSession, test } from './session.ts';
import { button, card, openTool, sharedBy } from './tools.ts';

test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

test('the inventory is collected, copied and shared as CSV', async ({ page }) => {
  await openSession(page, 'nothing');
  const sheet = await openTool(page, 'Inventory', 'Device inventory');
  await button(sheet, 'Collect inventory').last().click();
  await expect(sheet.getByText('Windows 11 Pro')).toBeVisible();
  await expect(sheet.getByText('… and 233 more')).toBeAttached();

  await button(sheet, 'Copy').click();
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toContain('--- Disks ---\n  Lab disk 512: 476.9 GB — status: Healthy\n');
  const csv = await sharedBy(page, button(sheet, 'Export CSV'));
  expect(csv).toMatch(/^\uFEFF"Section","Key","Value"\r\n"OS","Edition","Windows 11 Pro"\r\n/);
  expect(csv).toContain('"Software","Office font 110","1.0 (Type foundry)"');
});

test('a script of one’s own outlives a reload, and runs after its card', async ({
  page,
  lab,
  computer,
}) => {
  test.slow();
  await openSession(page, 'nothing');
  const sheet = await openTool(page, 'Scripts', 'Script Library');
  await button(sheet, 'My Scripts').click();
  await button(sheet, 'New Script').click();
  await sheet.getByRole('textbox', { name: 'Name' }).fill(' Who is it ');
  await sheet.getByRole('textbox', { name: 'PowerShell Script' }).fill('whoami\nexit 2');
  await button(sheet, 'Save').click();
  const snippet = sheet.getByRole('listitem', { name: 'Who is it' });
  await expect(snippet).toBeVisible();

  await page.reload();
  await page
    .getByRole('button', { name: /^Lab computer/ })
    .first()
    .click();
  await expect(page.getByText('Connected to Lab computer')).toBeVisible();
  await openTool(page, 'Scripts', 'Script Library');
  await button(sheet, 'My Scripts').click();
  await button(snippet, 'Run').click();
  await expect(card(page, 'Run script?')).toContainText('whoami');
  expect(await heard(computer, 'run_approved_script')).toEqual([]);
  await button(card(page, 'Run script?'), 'Run').click();
  await expect(sheet.getByText('Failure — Exit code: 2')).toBeVisible();
  await expect(sheet.getByText('northwind-07\\robin')).toBeVisible();
  await expect
    .poll(() => lab.world.audit[0]?.said)
    .toMatchObject({ name: 'Who is it', source: 'personal', risk: 'warn', exit: 2 });
});

test('a repair that Windows refuses is no success', async ({ page }) => {
  await openSession(page, 'nothing');
  const sheet = await openTool(page, 'Scripts', 'Script Library');
  await button(sheet.getByRole('listitem', { name: 'Restart the DNS client' }), 'Run').click();
  await button(card(page, 'Run script?'), 'Run').click();
  await expect(sheet.getByText('Failure — Exit code: 1')).toBeVisible();
  await expect(sheet.getByText(/^WARNING: .*Name lookup cache is protected/)).toBeVisible();
});
