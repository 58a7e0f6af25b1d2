import { LatestFrame } from './LatestFrame';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('only the newest frame is drawn, one at a time', async () => {
  const drawn: number[] = [];
  const finish: (() => void)[] = [];
  const frames = new LatestFrame((frame: Uint8Array) => {
    drawn.push(...frame);
    return new Promise((resolve) => void finish.push(resolve));
  });
  const take = (...numbers: number[]) => {
    for (const number of numbers) frames.take(Uint8Array.of(number));
  };
  const screenImage = () => jest.advanceTimersByTimeAsync(17);

  take(1, 2, 3);
  await screenImage();
  expect(drawn).toEqual([1]);
  finish[0]?.();
  await screenImage();
  take(4, 5);
  expect(drawn).toEqual([1, 3]);
  finish[1]?.();
  await screenImage();
  expect(drawn).toEqual([1, 3, 5]);
  take(6);
  frames.forget();
  finish[2]?.();
  await screenImage();
  expect(drawn).toEqual([1, 3, 5]);
});

test('a frame that breaks is left out, and the picture goes on', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const draw = jest.fn<Promise<void>, [Uint8Array]>().mockResolvedValue();
  draw.mockRejectedValueOnce(new Error('out of memory'));
  const frames = new LatestFrame(draw);
  for (const number of [1, 2]) {
    frames.take(Uint8Array.of(number));
    await jest.advanceTimersByTimeAsync(17);
  }
  expect(draw).toHaveBeenCalledTimes(2);
});
