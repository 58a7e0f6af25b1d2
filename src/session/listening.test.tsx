// How the screen's features hear the client that belongs to somebody else.
import { act, renderHook } from '@testing-library/react-native';
import { holdClock } from '../../tests/unit/holdClock';
import { openSession } from '../../tests/unit/openSession';
import { startClient } from '../../tests/unit/startClient';
import { useHostFactsOf } from './ground/HostFacts';

holdClock();

test('the screen takes no callback from the session’s owner, and leaves no listener behind', async () => {
  const session = await openSession();
  const heard = () =>
    Object.entries({ ...session.client })
      .filter(([, slot]) => slot.isSet())
      .map(([name]) => name);
  expect(heard()).toEqual(expect.arrayContaining(['onVideoData', 'onChatMessage', 'onDisplays']));
  await session.letIn();
  expect(session.reported()).toEqual(['connecting', 'connected']);
  await session.unmount();
  // The owner's own.
  expect(heard()).toEqual(['onStateChange']);
});

test('what a host repeats does not draw the screen again', async () => {
  const { client } = await startClient();
  const draws = jest.fn();
  await renderHook(() => {
    draws();
    return useHostFactsOf(client, false);
  });
  const tell = () =>
    act(() => client.onDisplays.tell([{ id: 1, width: 800, height: 600, is_primary: true }], 1));
  await tell();
  draws.mockClear();
  for (let time = 0; time < 5; time += 1) await tell();
  // React itself looks once at a state that hasn't changed.
  expect(draws.mock.calls.length).toBeLessThanOrEqual(1);
});
