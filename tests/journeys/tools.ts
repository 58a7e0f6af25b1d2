// What the journeys of the tools share: opening a sheet, and answering its card.
import type { Locator, Page } from '@playwright/test';
import { expect, press } from './session.ts';

export const button = (within: Locator, name: string) =>
  within.getByRole('button', { name, exact: true });

/** Opens a tool by its button, and gives its sheet. */
export async function openTool(page: Page, tool: string, title: string): Promise<Locator> {
  await press(page, 'More');
  await press(page, tool);
  const sheet = page.getByLabel(title, { exact: true }).and(page.locator('[aria-modal]'));
  await expect(sheet).toBeVisible();
  return sheet;
}

export async function close(sheet: Locator): Promise<void> {
  await button(sheet, 'Close').first().click();
  await expect(sheet).toBeHidden();
}

/** The card that asks this question. */
export const card = (page: Page, question: string | RegExp) =>
  page.getByRole('dialog', { name: question });

/** The text that this button hands to other apps. */
export async function sharedBy(page: Page, share: Locator): Promise<string> {
  const [download] = await Promise.all([page.waitForEvent('download'), share.click()]);
  return Buffer.concat(await (await download.createReadStream()).toArray()).toString();
}
