import { holdClock } from '../../../tests/unit/holdClock';
import { startClient } from '../../../tests/unit/startClient';

holdClock();

test('the microphone goes on and off on the line that was kept for it', async () => {
  const session = await startClient();
  const muted = jest.fn();
  session.client.setMicMuter(muted);
  await session.reach();
  const { replaceTrack } = session.peer().sender;
  expect(await session.client.setMicEnabled(true)).toBe(true);
  expect(await session.client.setMicEnabled(true)).toBe(true);
  expect(session.captureMicrophone).toHaveBeenCalledTimes(1);
  expect(await session.client.setMicEnabled(false)).toBe(true);
  expect(replaceTrack.mock.calls).toEqual([[session.microphone], [null]]);
  expect(session.microphone.stop).toHaveBeenCalledTimes(1);
  expect(muted).not.toHaveBeenCalled();
  session.client.disconnect();
  expect(muted.mock.calls).toEqual([[true]]);
});

test('without a confirmed mute no voice is offered or captured', async () => {
  const session = await startClient();
  session.client.setAllowAudioSend(false);
  await session.reach();
  expect(session.peer().transceivers).toEqual(['video recvonly']);
  expect(await session.client.setMicEnabled(true)).toBe(false);
  expect(session.captureMicrophone).not.toHaveBeenCalled();
});

type Session = Awaited<ReturnType<typeof startClient>>;

test.each<[string, (session: Session) => void]>([
  ['the session ends', ({ client }) => client.disconnect()],
  ['the connection is replaced', ({ client }) => void client.retryConnection()],
  ['it is switched off', ({ client }) => void client.setMicEnabled(false)],
  [
    'its track is not taken',
    (session) => session.peer().sender.replaceTrack.mockRejectedValue(new Error('closed')),
  ],
])('a capture that comes when %s is stopped at once', async (_when, happen) => {
  const session = await startClient();
  await session.reach();
  const switching = session.client.setMicEnabled(true);
  happen(session);
  expect(await switching).toBe(false);
  expect(session.microphone).toMatchObject({ enabled: false });
  expect(session.microphone.stop).toHaveBeenCalledTimes(1);
});
