// Files go both ways, whole or not at all.
import { createHash, randomBytes } from 'node:crypto';
import { readFile, writeFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import type { RunningComputer } from '../../lab/computer/startComputer.ts';
import { expectSignedIn } from './journey.ts';
import { narrowTheLine } from './narrowLine.ts';
import { expect, openSession, press, test } from './session.ts';
import { download, expectStatus, fileRow, filesOnPhone, MiB, send } from './transfers.ts';

const HOME = 'C:\\Users\\Robin\\';
const RECEIVED = 'file:///storage/emulated/0/Download/';

const factsOf = (bytes: Buffer) => ({
  size: bytes.length,
  sha256: createHash('sha256').update(bytes).digest('hex'),
});

/** Opens the computer's home folder, which holds a report of that size. */
async function openFiles(page: Page, computer: RunningComputer, reportSize: number) {
  await computer.order({ name: 'putFile', path: `${HOME}report.pdf`, content: reportSize });
  await narrowTheLine(page);
  await openSession(page, 'nothing');
  await press(page, 'More');
  await press(page, 'Files');
  await expect(fileRow(page, 'report.pdf')).toBeVisible();
}

/** The next file that reaches the phone's receive folder. */
async function nextReceived(page: Page): Promise<Buffer> {
  const received = await page.waitForEvent('download', { timeout: 0 });
  return readFile(await received.path());
}

async function fileToSend(size: number) {
  const bytes = randomBytes(size);
  const path = test.info().outputPath('backup.zip');
  await writeFile(path, bytes);
  return { path, facts: factsOf(bytes) };
}

const transfersOf = async (computer: RunningComputer) => (await computer.look()).transfers;

async function expectAtComputer(
  computer: RunningComputer,
  transfer: Record<string, unknown>,
): Promise<void> {
  await expect
    .poll(async () => (await transfersOf(computer)).at(-1), { timeout: 60_000 })
    .toMatchObject(transfer);
}

test.slow();

test('10 MiB come down and go up again unchanged, and a name that is taken gets a number', async ({
  page,
  computer,
}) => {
  await openFiles(page, computer, 10 * MiB);
  const original = await computer.file(`${HOME}report.pdf`);
  const [buffer] = await Promise.all([nextReceived(page), download(page, 'report.pdf')]);
  await expectStatus(page, 'Completed');
  await expect(page.getByText('Saved to your receive folder')).toBeVisible();
  expect(factsOf(buffer)).toEqual(original);

  await download(page, 'report.pdf');
  await expectStatus(page, 'Completed', 2);
  expect(await filesOnPhone(page)).toEqual([`${RECEIVED}report (1).pdf`, `${RECEIVED}report.pdf`]);

  await send(page, { name: 'back.pdf', mimeType: 'application/pdf', buffer });
  await expectStatus(page, 'Completed', 3);
  expect(await computer.file(`${HOME}back.pdf`)).toEqual(original);
});

test('a download that is cut halfway goes on from the kept bytes', async ({ page, computer }) => {
  await openFiles(page, computer, 50 * MiB);
  await computer.change({ dropAtByte: 25 * MiB });
  const [received] = await Promise.all([nextReceived(page), download(page, 'report.pdf')]);
  await expectStatus(page, 'Completed');

  expect(factsOf(received)).toEqual(await computer.file(`${HOME}report.pdf`));
  const [cut, resumed] = await transfersOf(computer);
  expect(resumed).toMatchObject({ id: cut?.id, state: 'done' });
  expect(resumed?.from).toBeGreaterThan(20 * MiB);
  expect(await filesOnPhone(page)).toEqual([`${RECEIVED}report.pdf`]);
});

test('an upload that is cut halfway goes on from the kept bytes', async ({ page, computer }) => {
  await openFiles(page, computer, 1);
  const { path, facts } = await fileToSend(50 * MiB);
  await computer.change({ dropAtByte: 25 * MiB });
  await send(page, path);
  await expectStatus(page, 'Completed');

  expect(await computer.file(`${HOME}backup.zip`)).toEqual(facts);
  const [cut, resumed] = await transfersOf(computer);
  expect(resumed).toMatchObject({ id: cut?.id, from: 25 * MiB, state: 'done' });
});

test('a download is paused, resumed and cancelled; quitting in the next leaves nothing', async ({
  page,
  computer,
}) => {
  const progress = page.getByRole('progressbar', { name: 'report.pdf' }).first();
  await openFiles(page, computer, 10 * MiB);
  await computer.change({ holdAtByte: 2 * MiB });
  await download(page, 'report.pdf');
  await expect(progress).toHaveAttribute('aria-valuenow', '20');
  await press(page, 'Pause');
  await expectAtComputer(computer, { pausedBy: 'viewer' });
  await computer.change({ holdAtByte: 5 * MiB });
  await expectStatus(page, 'Paused');
  await expect(progress).toHaveAttribute('aria-valuenow', '20');

  await press(page, 'Resume');
  await expect(progress).toHaveAttribute('aria-valuenow', '50');
  await press(page, 'Cancel');
  await expectStatus(page, 'Canceled');
  await expectAtComputer(computer, { state: 'cancelled' });
  await expect.poll(() => filesOnPhone(page)).toEqual([]);

  await download(page, 'report.pdf');
  await expectStatus(page, 'In progress');
  await expect(progress).toHaveAttribute('aria-valuenow', '50');
  expect(await filesOnPhone(page)).toEqual([expect.stringContaining('/cache/zqr_stream_')]);
  await press(page, 'Close');
  await press(page, 'Quit');
  await expectSignedIn(page);
  await expect.poll(() => filesOnPhone(page)).toEqual([]);
});

test('an upload is paused, resumed and cancelled; quitting in the next leaves nothing', async ({
  page,
  computer,
}) => {
  await openFiles(page, computer, 1);
  const { path } = await fileToSend(20 * MiB);
  await computer.change({ holdAtByte: MiB });
  await send(page, path);
  await press(page, 'Pause');
  await expectStatus(page, 'Paused');
  await expectAtComputer(computer, { pausedBy: 'viewer' });

  await press(page, 'Resume');
  await computer.change({ holdAtByte: 10 * MiB });
  await expectAtComputer(computer, { pausedBy: null, bytes: 10 * MiB });
  await press(page, 'Cancel');
  await expectStatus(page, 'Canceled');
  await expectAtComputer(computer, { state: 'cancelled' });

  await send(page, path);
  await expectAtComputer(computer, { state: 'running', bytes: 10 * MiB });
  await press(page, 'Close');
  await press(page, 'Quit');
  await expectSignedIn(page);
  await expect.poll(() => computer.look()).toMatchObject({ viewers: [], partialFiles: [] });
  expect(await computer.file(`${HOME}backup.zip`)).toBeNull();
});

test('a file that is one byte short fails, says why, and is not saved', async ({
  page,
  computer,
}) => {
  await openFiles(page, computer, 1000);
  await computer.change({ shortBy: 1 });
  await download(page, 'report.pdf');
  await expectStatus(page, 'Failed');
  await expect(
    page.getByText('Fichier incomplet : 999 octets reçus sur 1000 annoncés.'),
  ).toBeVisible();
  await expectAtComputer(computer, { state: 'failed' });
  expect(await filesOnPhone(page)).toEqual([]);
});
