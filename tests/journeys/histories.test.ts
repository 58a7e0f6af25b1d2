// What took place is in the histories, and a technician adds what they did.
import { TECHNICIAN } from '../../lab/service/seed.ts';
import { expect, openHistoryOf, openSession, press, test } from './session.ts';

test('a session is in both histories, and a service record is written, changed and deleted', async ({
  page,
  lab,
}) => {
  await openSession(page, 'nothing');
  await press(page, 'Quit');

  await press(page, 'Session history');
  const held = page.getByRole('group', { name: 'Lab computer' });
  await expect(held).toContainText('100 200 300');
  await expect(held).toContainText(`Viewer: ${TECHNICIAN}`);
  await expect(held).toContainText('Ended by the technician');
  await page.getByRole('textbox', { name: 'Search by device' }).fill('lab');
  await expect(page.getByRole('button', { name: 'Reconnect' })).toHaveCount(1);
  await press(page, 'Back');

  await openHistoryOf(page, /^Lab computer/);
  await expect(page.getByText('Lab computer · 100 200 300')).toBeVisible();
  await expect(page.getByRole('group', { name: 'Remote session' })).toContainText(TECHNICIAN);

  const title = page.getByRole('textbox', { name: 'Title' });
  const notes = page.getByRole('textbox', { name: 'Notes' });
  const record = page.getByRole('group', { name: /^Printer/ });
  await press(page, 'Add service record');
  await title.fill('Printer');
  await page.getByRole('radio', { name: 'Incident' }).click();
  await page.getByRole('textbox', { name: 'Duration (minutes)' }).fill('65');
  // Nobody keeps another copy of a summary that was pasted here.
  await notes.fill('x'.repeat(2001));
  await expect(page.getByText('The text is too long to send (2001 / 2000)')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  await notes.fill('Paper jam');
  await press(page, 'Save');
  await expect(record).toContainText(/Incident.*Paper jam.*Duration: 1h05/);

  // A colleague writes into it at the same time.
  await press(page, 'Edit service record');
  await notes.fill('Paper jam\nDrum cleaned');
  const stored = lab.world.interventions.find((note) => note.title === 'Printer');
  if (stored) stored.notes = 'Paper jam: mended\nToner ordered';
  await press(page, 'Save');
  await expect(record).toContainText(/Paper jam: mended\s+Toner ordered\s+Drum cleaned/);

  await press(page, 'Edit service record');
  await title.fill('Printer mended');
  await notes.fill('');
  await press(page, 'Save');
  await expect(record).toContainText(/Printer mended.*Duration: 1h05/);
  await expect(record).not.toContainText('Paper jam');

  await press(page, 'Delete service record');
  await page.getByRole('dialog').getByRole('button', { name: 'Delete service record' }).click();
  await expect(record).toBeHidden();
  await expect
    .poll(() => lab.world.interventions.map((note) => note.title))
    .toEqual(['New printer']);
});
