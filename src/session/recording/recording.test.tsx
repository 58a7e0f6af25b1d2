/*
 * Runs the recorder through the whole session screen, with the native recorder replaced by mocks.
 * The start of a recording stays unanswered until a test answers it, which opens the gap between
 * asking and filming. Into that gap the second test puts the closing of the screen or a
 * restriction. What counts is the REC mark, the notice and the number of stops.
 */
import { act, screen } from '@testing-library/react-native';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';

/**
 * Holds the resolvers of pending starts. Jest lifts the mock factory above the imports and lets it
 * use outer variables only if their names begin with "mock".
 */
const mockAnswers: ((started: boolean) => void)[] = [];
jest.mock('#/platform/capture/ScreenRecord', () => ({
  ScreenRecord: {
    isAvailable: true,
    start: jest.fn(() => new Promise((answer) => mockAnswers.push(answer))),
    stop: jest.fn(async () => ({ uri: 'content://1', name: null })),
    screenshot: jest.fn(),
    setKeepScreenOn: jest.fn(),
    setKeyboardOverlay: jest.fn(),
    forceShowKeyboard: jest.fn(),
    forceHideKeyboard: jest.fn(),
    getImeInsetHeight: jest.fn(async () => 0),
  },
}));

// 34 is Android 14, where the system's capture dialogue can offer a single app.
jest.mock('#/platform/device/deviceFacts', () => ({ apiLevel: 34 }));

holdClock();

// Clears the recorded calls but keeps the implementations given above.
beforeEach(() => jest.clearAllMocks());

/**
 * Goes as far as a start that was asked for and not yet answered; begin then answers it with true.
 */
async function askToRecord() {
  const session = await openSession();
  await session.letIn({ type: 'host_info', platform: 'windows' });
  await press('More');
  await press('Record');
  // Android would offer to film a single app.
  expect(ScreenRecord.start).not.toHaveBeenCalled();
  await press('Continue');
  // Stops made on the way here are no concern of the tests.
  jest.mocked(ScreenRecord.stop).mockClear();
  return { session, begin: () => act(async () => mockAnswers.pop()?.(true)) };
}

test('a recording shows while it runs, and is saved when it is stopped', async () => {
  const { begin } = await askToRecord();
  expect(screen.queryByText('REC')).toBeNull();
  await begin();
  expect(screen.getByText('REC')).toBeTruthy();
  await press('Stop');
  expect(screen.getByText('Video saved to Gallery')).toBeTruthy();
  expect(screen.queryByText('REC')).toBeNull();
});

test.each<[string, (session: Awaited<ReturnType<typeof openSession>>) => Promise<unknown>]>([
  ['after the screen has closed', (session) => session.unmount()],
  ['after the viewer may not keep what it sees any more', () => press('Restrict')],
])('a recording that starts %s is stopped at once', async (_what, happen) => {
  const { session, begin } = await askToRecord();
  await happen(session);
  // Closing or restricting already stops once through the effect's cleanup. Counting after that
  // leaves just the one stop that the late start must cause.
  const stops = jest.mocked(ScreenRecord.stop).mock.calls.length;
  await begin();
  expect(ScreenRecord.stop).toHaveBeenCalledTimes(stops + 1);
});
