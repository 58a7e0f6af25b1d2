import { holdClock } from '../../../tests/unit/holdClock';
import { notices } from '../../../tests/unit/native/nativeNotifications';
import { SessionEventNotifier } from './SessionEventNotifier';
import { makeSessionEvent, pushSessionEvent, type SessionEvent } from './sessionEvents';

holdClock();

const joined = (label?: string, viewerId = 'v') =>
  makeSessionEvent({ kind: 'viewerJoined', viewerId, label, mode: 'viewOnly' });

test("a run's end withdraws its notices, also one on its way, and none of the next run", async () => {
  const notifier = new SessionEventNotifier();
  notifier.notify(joined('ada@example.org'));
  notifier.endSession();
  notifier.notify(joined('too late'));
  void notifier.clear();
  notifier.beginSession();
  notifier.notify(joined());
  await jest.advanceTimersByTimeAsync(1500);

  expect([...notices.shown.values()]).toMatchObject([
    {
      channelId: 'zqr-session-connect',
      content: { title: 'An unknown viewer connected to this phone', body: 'View only' },
    },
  ]);
  expect(notices.channels.get('zqr-session-connect')).toMatchObject({ sound: null });
});

test('old notices make room, so that Android still shows who comes next', async () => {
  const notifier = new SessionEventNotifier();
  for (let count = 1; count <= 60; count++) notifier.notify(joined(`viewer ${count}`, `${count}`));
  await jest.advanceTimersByTimeAsync(0);
  const titles = [...notices.shown.values()].map(({ content }) => content.title);
  expect([titles.length, titles.at(-1)]).toEqual([10, 'viewer 60 connected to this phone']);
});

test('it is said who is in, also after many visits of others, and of nobody who has gone', async () => {
  const notifier = new SessionEventNotifier();
  const tell = (kind: 'viewerJoined' | 'viewerLeft', name: string) =>
    notifier.notify(makeSessionEvent({ kind, viewerId: name, label: name, mode: 'viewOnly' }));
  tell('viewerJoined', 'ada');
  for (let visit = 1; visit <= 10; visit++) {
    tell('viewerJoined', 'bob');
    tell('viewerLeft', 'bob');
  }
  await jest.advanceTimersByTimeAsync(0);
  expect([...notices.shown.values()].map(({ content }) => content.title)).toEqual([
    'ada connected to this phone',
    'bob disconnected from this phone',
  ]);
});

test('a channel that could not be made is tried again, and only the first trouble is logged', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
  const refusal = new Error('refused');
  const ensureChannel = jest.fn().mockRejectedValueOnce(refusal).mockResolvedValue(undefined);
  const schedule = jest.fn().mockRejectedValue(refusal);
  const notifier = new SessionEventNotifier({ ensureChannel, schedule, dismiss: jest.fn() });
  for (const name of ['first', 'second', 'third']) {
    notifier.notify(joined(name));
    await jest.advanceTimersByTimeAsync(0);
  }
  expect([ensureChannel, schedule, warn].map(({ mock }) => mock.calls.length)).toEqual([2, 2, 1]);
  warn.mockRestore();
});

test('the list keeps the newest twenty, each under an ID of its own', () => {
  let list: SessionEvent[] = [];
  for (let count = 1; count <= 21; count++) list = pushSessionEvent(list, joined(String(count)));
  expect([list[0], list.at(-1)]).toMatchObject([{ label: '21' }, { label: '2' }]);
  expect(new Set(list.map(({ id }) => id)).size).toBe(20);
});
