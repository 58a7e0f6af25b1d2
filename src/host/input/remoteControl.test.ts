import { holdClock } from '../../../tests/unit/holdClock';
import { startControlStateWatcher } from '../accessibility/controlStateWatcher';
import { maskScreen } from '../controller/answerRequests';
import type { HostGesture } from './HidGestureTranslator';
import { ImeAutoSwitch } from './ImeAutoSwitch';
import { performGesture } from './performInput';
import { startScreenSizeWatcher } from './screenSizeWatcher';

/** What the native modules were asked, and what they answer by a method's name. */
const mockCalls: string[] = [];
const mockAnswers = new Map<string, unknown>();

jest.mock('#/platform/modules/nativeModule', () => ({
  nativeModule: () =>
    new Proxy(
      {},
      {
        get:
          (_module, method: string) =>
          async (...values: unknown[]) => {
            mockCalls.push([method, ...values].join(' '));
            return mockAnswers.get(method);
          },
      },
    ),
}));

holdClock();
beforeEach(() => {
  mockCalls.length = 0;
  mockAnswers.clear();
});

const pass = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);

test.each<[HostGesture, string]>([
  [{ type: 'longPress', x: 1, y: 2 }, 'longPress 1 2'],
  [{ type: 'swipe', x1: 1, y1: 2, x2: 3, y2: 4, durationMs: 50 }, 'swipe 1 2 3 4 50'],
  [
    { type: 'scroll', x: 500, y: 800, dx: 0, dy: -350, durationMs: 140 },
    'swipe 500 800 500 450 140',
  ],
  [{ type: 'enter' }, 'pressEnter'],
  [{ type: 'globalAction', action: 'back' }, 'globalAction back'],
  [{ type: 'volume', action: 'down' }, 'volumeDown'],
])('%j reaches the phone in the same turn', (gesture, call) => {
  performGesture(gesture);
  expect(mockCalls).toEqual([call]);
});

test.each([
  [true, true, { on: true }],
  [true, false, { on: false, error: 'denied' }],
  [false, false, { on: false }],
])('a mask asked %s and applied %s is announced as %j', async (asked, applied, announced) => {
  mockAnswers.set('setMasked', applied);
  expect(await maskScreen(asked)).toEqual(announced);
});

describe("the app's keyboard", () => {
  const viewers = (controllingViewers: number) => ({ autoSwitchEnabled: true, controllingViewers });

  test('is the current one while somebody controls the phone', async () => {
    mockAnswers.set('rememberAndSwitchToZqrIme', true);
    const keyboard = new ImeAutoSwitch(() => {});
    keyboard.follow({ ...viewers(1), autoSwitchEnabled: false });
    for (const count of [0, 1, 2, 1, 0, 0]) {
      keyboard.follow(viewers(count));
      await pass();
    }
    expect(mockCalls).toEqual(['rememberAndSwitchToZqrIme', 'restorePreviousIme']);
  });

  test('says that it was refused, unless nobody wants it any more', async () => {
    const failed = jest.fn();
    const keyboard = new ImeAutoSwitch(failed);
    keyboard.follow(viewers(1));
    await pass();
    expect(failed).toHaveBeenLastCalledWith(true);
    keyboard.follow(viewers(2));
    keyboard.follow(viewers(0));
    await pass();
    expect(failed).toHaveBeenLastCalledWith(false);
  });
});

test("the service's state is published at first and at each change, by timer or heartbeat", async () => {
  const probe = jest.fn(async () => true);
  const publish = jest.fn();
  const watcher = startControlStateWatcher({ probe, publish });
  await pass(4000);
  probe.mockRejectedValue(new Error('gone'));
  await pass(10_000);
  probe.mockClear().mockResolvedValue(true);
  watcher.heartbeat(Date.now() + 2999);
  expect(probe).not.toHaveBeenCalled();
  watcher.heartbeat(Date.now() + 3000);
  await pass();
  probe.mockResolvedValue(false);
  watcher.check();
  watcher.stop();
  await pass();
  expect(publish.mock.calls).toEqual([[true], [false], [true]]);
  expect(jest.getTimerCount()).toBe(0);
});

test("the screen's size is published again when the phone is turned", async () => {
  const publish = jest.fn();
  mockAnswers.set('getScreenSize', { width: 0, height: 0 });
  const watcher = startScreenSizeWatcher(publish);
  for (const [width, height] of [
    [1080, 2400],
    [1080, 2400],
    [2400, 1080],
    [1080, 2400],
  ]) {
    await pass();
    mockAnswers.set('getScreenSize', { width, height });
    watcher.heartbeat();
  }
  watcher.stop();
  await pass();
  // The first is the test phone's own, by its layout.
  expect(publish.mock.calls).toEqual([
    [1500, 2668],
    [1080, 2400],
    [2400, 1080],
  ]);
});
