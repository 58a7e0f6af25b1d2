// Finding one's way in a computer's folders, and where a downloaded file is to be found on the phone.
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, openSession, press, test } from './session.ts';

const HOME = 'C:\\Users\\Robin\\';

/**
 * Matches the beginning of a button's label, since more may follow the name. The name goes into
 * the pattern unescaped, so the dot in "a.jpg" stands for one character of whatever kind.
 */
const row = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}`) });

async function openFiles(page: Page): Promise<void> {
  await openSession(page, 'nothing');
  await press(page, 'More');
  await press(page, 'Files');
}

// Called outside a test, it triples the time limit of both tests in the file.
test.slow();

test('a search finds what a large folder left out, and a new folder is brought into sight', async ({
  page,
}) => {
  await openFiles(page);
  // On so low a screen the list doesn't fit, so Zebra, late in the alphabet, shows up only if it
  // is scrolled to.
  await page.setViewportSize({ width: 740, height: 320 });
  await expect(row(page, 'Desktop')).toBeVisible();
  await press(page, 'New folder');
  // Differs from the existing Desktop in case alone, which is the same name to Windows.
  await page.getByRole('textbox', { name: 'Folder name' }).fill('desktop');
  await press(page, 'Create');
  await expect(page.getByText('A folder or file with this name already exists.')).toBeVisible();
  await page.getByRole('textbox', { name: 'Folder name' }).fill('Zebra');
  await page.keyboard.press('Enter');
  await expect(row(page, 'Zebra')).toBeInViewport();

  await press(page, 'Drives');
  await expect(page.getByText('This PC')).toBeVisible();
  await row(page, 'D:').click();
  await row(page, 'Scans').click();
  await expect(page.getByText(/^Large folder: showing the first \d+ of 5000/)).toBeVisible();
  // In lower case and near the end of 5000 files, so it tests both that case is ignored and that
  // the search reaches beyond the rows shown.
  await page.getByRole('textbox', { name: 'Search this folder' }).fill('scan 4999');
  await expect(row(page, 'Scan 4999')).toBeVisible();
  await expect(page.getByText(/^Large folder/)).toBeHidden();
});

test('a photo goes to the gallery, or on to the next place that takes it, and outlives a reload', async ({
  page,
  computer,
}) => {
  // The content names the file, so a mix-up between two files would show in what is handed over.
  const fetchFile = async (name: string, place: RegExp) => {
    await computer.order({ name: 'putFile', path: HOME + name, content: `all of ${name}` });
    await page.getByRole('tab', { name: 'Files' }).click();
    await press(page, 'Refresh');
    await row(page, name).click();
    await press(page, 'Download');
    await expect(page.getByText(place)).toBeVisible();
  };
  const handedOver = async (act: () => Promise<void>) => {
    // The wait for the download begins before the act that causes it, or a quick one could be
    // missed.
    const [download] = await Promise.all([page.waitForEvent('download'), act()]);
    return `${download.suggestedFilename()}: ${await readFile(await download.path(), 'utf8')}`;
  };
  await openFiles(page);
  expect(await handedOver(() => fetchFile('a.jpg', /^Saved to Gallery/))).toBe(
    'a.jpg: all of a.jpg',
  );

  // From here on the gallery turns photos away, so b.jpg has to go elsewhere, and Share must still
  // hand over its bytes.
  await page.evaluate(`tresolva.standIns.Gallery.mood = 'refuses'`);
  await fetchFile('b.jpg', /^Saved in the app's private folder/);
  expect(await handedOver(() => press(page, 'Share'))).toBe('b.jpg: all of b.jpg');
  // Takes away b.jpg's line, whose words are the same as those expected for d.txt; left there, it
  // could answer for d.txt.
  await press(page, 'Clear list');

  await fetchFile('c.txt', /^Saved to your receive folder/);
  // Changed after c.txt has been saved there, so the two text files part ways: c.txt in the chosen
  // folder, d.txt in the private one.
  await page.evaluate(`tresolva.standIns.ChosenFolders.mood = 'fails'`);
  await fetchFile('d.txt', /^Saved in the app's private folder/);

  await page.reload();
  // The phone's disk comes with the first screen that needs it.
  await row(page, 'Lab computer').first().click();
  await expect(page.getByText('Connected to Lab computer')).toBeVisible();
  const files = await page.evaluate<object>('tresolva.play.files()');
  // After the reload the four files lie where the messages said: a.jpg in Pictures, c.txt in
  // Download, b.jpg and d.txt in the app's own folder. Sorted, because the order in which the disk
  // lists them doesn't matter.
  expect(Object.keys(files).sort()).toEqual([
    'file:///data/user/0/tresolva/files/.zqr_receive_config.json',
    'file:///data/user/0/tresolva/files/Velmarin Orv/b.jpg',
    'file:///data/user/0/tresolva/files/Velmarin Orv/d.txt',
    'file:///storage/emulated/0/Download/c.txt',
    'file:///storage/emulated/0/Pictures/a.jpg',
  ]);
});
