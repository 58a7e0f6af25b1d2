// An installer that lies on the remote computer runs there, if the service allows it.
import { expect, heard, openSession, test } from './session.ts';
import { button, openTool } from './tools.ts';

test('a forbidden install never reaches the computer, an allowed one tells how it ended', async ({
  page,
  lab,
  computer,
}) => {
  test.slow();
  await openSession(page, 'nothing');
  await openTool(page, 'Install', 'Install an app');
  const sheet = page.getByRole('dialog');
  const choose = async (...names: string[]) => {
    for (const name of names) await button(sheet, name).click();
  };

  await choose('Downloads', 'Old', 'free-games.exe', 'Install');
  await expect(
    sheet.getByText('Your organisation does not allow this installer.', { exact: true }),
  ).toBeVisible();
  expect(await heard(computer, 'install_app')).toEqual([]);

  await choose('broken-scanner.msi');
  await expect(sheet.getByRole('textbox')).toHaveValue('/qn /norestart');
  await choose('Install');
  await expect(sheet.getByText('Exit code : 1603')).toBeVisible();
  await expect(sheet.getByText('No scanner is attached.')).toBeVisible();

  await choose('Parent folder', 'label-printer-setup.exe');
  await sheet.getByRole('textbox').fill(' /quiet ');
  await choose('Install');
  await expect(sheet.getByText('Installation successful.')).toBeVisible();
  await choose('reader.msi', 'Interactive');
  await expect(sheet.getByText('Setup wizard opened on the host')).toBeVisible();

  expect(await heard(computer, 'install_app')).toMatchObject([
    { source: 'host_file', sha256: '/qn /norestart' },
    { packageId: 'C:\\Users\\Robin\\Downloads\\label-printer-setup.exe', sha256: '/quiet' },
    { source: 'host_file_interactive', sha256: '' },
  ]);
  await expect
    .poll(() => lab.world.audit.map(({ said }) => `${said.source} ${said.mode} ${said.exit}`))
    .toEqual(['host_file silent 1603', 'host_file silent 0', 'host_file interactive 0']);
});
