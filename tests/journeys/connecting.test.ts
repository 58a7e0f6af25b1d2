// What passes between the app, the service and the remote computer until a session is there.
import { expect, openSession, test } from './session.ts';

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
