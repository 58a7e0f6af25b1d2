// A command line on the remote computer, on good days and on bad ones.
import { expect, openSession, test } from './session.ts';
import { button, close, openTool } from './tools.ts';

test('the terminal reads colours and accents, and has a shell again after a lost link', async ({
  page,
  network,
  computer,
}) => {
  test.slow();
  await openSession(page, 'nothing');
  const sheet = await openTool(page, 'Terminal', 'Remote terminal');
  const screen = sheet.getByRole('log');
  const run = async (command: string, printed: string) => {
    await expect(screen).toHaveText(/>$/);
    await sheet.getByRole('textbox').fill(command);
    await page.keyboard.press('Enter');
    await expect(screen).toContainText(printed);
  };
  await run('color', '>color rouge é grün ✓ añil C:');
  await run('echo été', '>echo été été');
  await expect(sheet.getByRole('textbox')).toBeFocused();
  // Output leaves in place what is being read, until somebody types again.
  await run('tasklist', 'hostprocess.exe');
  await run('hostnamee', 'hostnamee');
  await run('ping office', 'time=3ms');
  const top = () => screen.evaluate((log) => log.getBoundingClientRect().top);
  await screen.hover();
  await page.mouse.wheel(0, -9999);
  await expect.poll(top).toBeGreaterThan(0);
  await expect(screen).toHaveText(/>$/);
  expect(await top()).toBeGreaterThan(0);
  await button(sheet, '↑').click();
  await expect.poll(top).toBeLessThan(0);
  // A command with a slip is called back and put right.
  await button(sheet, '↑').click();
  await expect(screen).toHaveText(/>hostnamee$/);
  await sheet.getByRole('textbox').press('Backspace');
  await expect(screen).toHaveText(/>hostname$/);
  await sheet.getByRole('textbox').press('Enter');
  await expect(screen).toContainText('NORTHWIND-07');

  const [viewer] = (await computer.look()).viewers;
  const mend = network.cut(viewer?.viewerId ?? '');
  await expect(sheet.getByText('Reconnecting…')).toBeVisible({ timeout: 30_000 });
  await expect(button(sheet, '^C')).toBeDisabled();
  mend();
  await expect(sheet.getByText('Reconnecting…')).toBeHidden({ timeout: 30_000 });
  await run('hostname', 'NORTHWIND-07');

  // With the whole connection its shell goes too; what it wrote stays in sight.
  await computer.order({ name: 'dropViewers' });
  await expect(screen).toContainText(/NORTHWIND-07.*Type help/s, { timeout: 30_000 });
  await run('exit 3', '>exit 3');
  await expect(sheet.getByText('Terminal session ended (3)')).toBeVisible();

  await close(sheet);
  await openTool(page, 'Terminal', 'Remote terminal');
  await run('whoami', 'northwind-07\\robin');
  await expect(screen).not.toContainText('été');
});

test('the terminal follows quick output to its end, and outlasts a tap beside it', async ({
  page,
}) => {
  await openSession(page, 'nothing');
  const sheet = await openTool(page, 'Terminal', 'Remote terminal');
  const screen = sheet.getByRole('log');
  await expect(screen).toHaveText(/>$/);
  await sheet.getByRole('textbox').fill('chkdsk');
  // Most computers are slower than the one that runs this.
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await page.keyboard.press('Enter');
  await page.mouse.click(200, 60);
  await expect(screen).toHaveText(/100 percent complete.*>$/s);
  const end = () => screen.evaluate((log) => log.getBoundingClientRect().bottom);
  const keys = await button(sheet, 'Esc').boundingBox();
  await expect.poll(end).toBeLessThan(keys?.y ?? 0);
});
