// Moving files in the words of the Files sheet, and what the phone then holds.
import type { FileChooser, Page } from '@playwright/test';
import { expect, press } from './session.ts';

export const MiB = 1024 * 1024;

export const fileRow = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name.replace(/[.()]/g, '\\$&')}`) });

export async function download(page: Page, name: string): Promise<void> {
  await page.getByRole('tab', { name: 'Files' }).click();
  const row = fileRow(page, name);
  if ((await row.getAttribute('aria-pressed')) !== 'true') await row.click();
  await press(page, 'Download');
}

export async function send(page: Page, file: Parameters<FileChooser['setFiles']>[0]) {
  const picker = page.waitForEvent('filechooser');
  await press(page, 'Send a file');
  await (await picker).setFiles(file);
}

/** Waits until so many transfers show this status. */
export async function expectStatus(page: Page, status: string, count = 1): Promise<void> {
  await expect(page.getByText(status, { exact: true })).toHaveCount(count, { timeout: 90_000 });
}

/** The addresses of all files on the phone but the app's own notes. */
export async function filesOnPhone(page: Page): Promise<string[]> {
  const sizes = await page.evaluate<Record<string, number>>('tresolva.play.files()');
  return Object.keys(sizes)
    .filter((address) => !address.includes('/.zqr_'))
    .sort();
}
