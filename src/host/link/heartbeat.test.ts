/*
 * Runs the heartbeat on a held clock with the native part mocked; the test keeps the listener and
 * so beats by hand.
 */
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { holdClock } from '../../../tests/unit/holdClock';
import { startHostHeartbeat } from './heartbeat';

holdClock();

test('a timer beats only while no native beat comes, and a failing target stops no other', () => {
  let nativeBeat: (beat: unknown) => void = () => {};
  const remove = jest.fn();
  jest.spyOn(ScreenRecord, 'onHostHeartbeat').mockImplementation((listener) => {
    nativeBeat = listener;
    return { remove };
  });
  const keepAlive = jest.spyOn(ScreenRecord, 'setHostKeepAlive');
  const target = jest.fn();
  // The first target throws at every call, so the second one's counts also show that the round
  // goes on.
  const stop = startHostHeartbeat([() => JSON.parse('{'), target]);

  jest.advanceTimersByTime(3000);
  expect(target).toHaveBeenCalledTimes(3);
  for (let seq = 1; seq <= 3; seq += 1) {
    nativeBeat({ seq });
    jest.advanceTimersByTime(1000);
  }
  expect(target).toHaveBeenCalledTimes(6);
  // Now the last native beat is 2000 ms old, which is when the own timer takes over; at 1000 ms it
  // kept silent.
  jest.advanceTimersByTime(1000);
  expect(target).toHaveBeenCalledTimes(7);

  stop();
  expect(keepAlive.mock.calls).toEqual([[true], [false]]);
  expect(remove).toHaveBeenCalled();
  expect(jest.getTimerCount()).toBe(0);
});
