import { ZqrAudio } from '#/platform/sound/ZqrAudio';
import { AudioPlayer } from './AudioPlayer';

test('packets play once the player runs, and one that starts too late is stopped', async () => {
  jest.spyOn(console, 'info').mockReturnValue();
  const starts: ((started: boolean) => void)[] = [];
  const start = jest
    .spyOn(ZqrAudio, 'startPlayer')
    .mockImplementation(() => new Promise((resolve) => void starts.push(resolve)));
  const write = jest.spyOn(ZqrAudio, 'writePacket');
  const stop = jest.spyOn(ZqrAudio, 'stopPlayer');

  const player = new AudioPlayer();
  player.onPacket(Uint8Array.of(1));
  player.setEnabled(true);
  player.setEnabled(true);
  expect(start).toHaveBeenCalledTimes(1);
  player.onPacket(Uint8Array.of(2));
  starts[0]?.(true);
  await null;
  player.onPacket(Uint8Array.of(0, 255, 254));
  player.onPacket(new Uint8Array());
  expect(write.mock.calls).toEqual([['AP/+']]);

  player.setEnabled(false);
  player.setEnabled(true);
  player.setEnabled(false);
  stop.mockClear();
  starts[1]?.(true);
  await null;
  expect(stop).toHaveBeenCalledTimes(1);
  player.onPacket(Uint8Array.of(3));
  expect(write).toHaveBeenCalledTimes(1);
});
