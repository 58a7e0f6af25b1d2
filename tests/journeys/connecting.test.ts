// What passes between the app, the service and the remote computer until a session is there.
import { COMPUTER_ID } from '../../lab/service/seed.ts';
import { expect, openSession, press, test } from './session.ts';

test('the app says who it is before it asks, and opens every channel', async ({
  page,
  lab,
  computer,
}) => {
  await openSession(page, 'nothing');
  const [viewer] = (await computer.look()).viewers;
  const said = lab.signalling.log.entries.filter(({ from }) => from === viewer?.viewerId);
  expect(said.slice(0, 3).map(({ event }) => event)).toEqual([
    'client:register',
    'presence:subscribe',
    'connection:request',
  ]);
  await expect
    .poll(async () => (await computer.look()).viewers[0]?.channels)
    .toEqual([...['hid', 'audio', 'video', 'file'], ...['term', 'procs', 'clip', 'annot']]);
});

test('the last connection is one that stood, and the next ID is typed over the last', async ({
  page,
}) => {
  await openSession(page, 'nothing');
  const leave = async () => {
    await press(page, 'Quit');
    await expect(page.getByRole('heading', { name: 'My devices' })).toBeVisible();
  };
  await leave();
  const id = page.getByRole('textbox', { name: 'Manual entry' });
  await expect(id).toHaveValue(COMPUTER_ID);
  await id.click();
  await id.press('End');
  await id.pressSequentially('999000111');
  await expect(id).toHaveValue('999000111');
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await leave();
  await expect(page.getByRole('button', { name: 'Reconnect to Lab computer' })).toBeVisible();
  await expect(id).toHaveValue('999000111');
});
