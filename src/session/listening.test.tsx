// How the screen's features hear the client that belongs to somebody else.
import { holdClock } from '../../tests/unit/holdClock';
import { openSession } from '../../tests/unit/openSession';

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
