/*
 * Checks the two ways a call ends early: the time limit and the caller's signal.
 */
import { FakeService } from '../../tests/unit/FakeService';
import { fetchInTime } from './fetchInTime';

beforeAll(() => jest.useFakeTimers());

test('an answer that stops halfway is given up at the limit', async () => {
  const begun = new Response(null, { status: 200 });
  // The status has arrived but the body never does, so the limit must cover reading too.
  begun.text = () => new Promise(() => undefined);
  global.fetch = async () => begun;
  // Attached before the clock moves, so the rejection finds a handler.
  const failed = expect(fetchInTime('https://a.example', {}, 1000)).rejects.toThrow('TIME_LIMIT');
  await jest.advanceTimersByTimeAsync(1000);
  await failed;
});

test("the caller's own signal still ends the call", async () => {
  const service = new FakeService();
  const caller = new AbortController();
  const reply = fetchInTime('https://a.example', { signal: caller.signal });
  caller.abort();
  await expect(reply).rejects.toThrow('Aborted');
  expect(service.requests[0]?.signal?.aborted).toBe(true);
});
