// A session through a tunnel: for a while nothing comes or goes, and then it is as before.
import type { Page } from '@playwright/test';
import { expect, openSession, test } from './session.ts';
import { sessionClient } from './sessionClient.ts';

const CUT_MS = 20_000;

/** What a command prints in a new shell on the remote computer. */
async function printed(page: Page, command: string): Promise<string> {
  const client = await sessionClient(page);
  return client.evaluate(async (session, typed) => {
    let output = '';
    const done = new Promise<void>((resolve) => {
      session.onTerminalData((base64) => {
        output += atob(base64);
        // The prompt stands there twice: before the command, and after what it gave.
        if (output.split('>').length > 2 && output.endsWith('>')) resolve();
      });
    });
    session.openTerminal(80, 24);
    // The console asks first where the cursor stands.
    session.writeTerminal(btoa(`\x1b[1;1R${typed}\r`));
    await done;
    return output;
  }, command);
}

test('a session comes back by itself when the link was cut for 20 seconds', async ({
  page,
  network,
  computer,
}) => {
  test.slow();
  await openSession(page, 'mouseAndKeyboard');
  expect(await printed(page, 'echo before')).toContain('\r\nbefore\r\n');
  await page.keyboard.down('Shift');
  await expect.poll(async () => (await computer.look()).heldKeys).toHaveLength(1);
  const [viewer] = (await computer.look()).viewers;

  const mend = network.cut(viewer?.viewerId ?? '');
  const over = page.waitForTimeout(CUT_MS);
  await expect(page.getByText('Reconnecting…').first()).toBeVisible();
  await page.keyboard.up('Shift');
  await over;
  mend();

  await expect(page.getByText('Connected to Lab computer')).toBeVisible({ timeout: 20_000 });
  await page.keyboard.type('a');
  await expect.poll(async () => (await computer.look()).texts.Notes).toBe('a');
  expect((await computer.look()).heldKeys).toEqual([]);
  expect(await printed(page, 'echo after')).toContain('\r\nafter\r\n');
  // A picture of another size can only be a new one.
  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('button', { name: 'Display' }).click();
  await page.getByRole('button', { name: /1280×1024/ }).click();
  await expect(page.locator('canvas')).toHaveAttribute('width', '1280');
});
