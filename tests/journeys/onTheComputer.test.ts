// What the person at the computer hears and sees of a viewer: a voice, a dark monitor, a name.
import { TECHNICIAN } from '../../lab/service/seed.ts';
import { openTool } from './host.ts';
import { expect, openSession, press, test } from './session.ts';

test('the microphone, the black screen and the watermark reach the computer, and end', async ({
  page,
  lab,
  computer,
}) => {
  const account = lab.world.accountOf(TECHNICIAN);
  if (account) account.watermarkRequired = true;
  const seen = () => computer.look();
  const isHeard = async () => ((await seen()).viewers[0]?.loudness ?? 0) > 0.01;
  await openSession(page, 'nothing');
  await expect.poll(seen).toMatchObject({ watermarks: [TECHNICIAN], blackScreen: false });
  expect(await isHeard()).toBe(false);

  // The browser's made-up microphone beeps.
  await openTool(page, 'Mic');
  await expect.poll(isHeard).toBe(true);
  await openTool(page, 'Mic');
  await expect.poll(isHeard).toBe(false);

  await openTool(page, 'Black screen');
  await expect.poll(seen).toMatchObject({ blackScreen: true });
  await press(page, 'Quit');
  await expect.poll(seen).toMatchObject({ viewers: [], watermarks: [], blackScreen: false });
});
