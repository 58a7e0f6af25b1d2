import { readVideoFrame } from './videoFrame';

const header = [9, 9, 9, 9, 0x80, 0x07, 0, 0, 0x38, 0x04, 0, 0];

test('a frame has its size and an image that is a view on the received bytes', () => {
  const data = new Uint8Array([...header, 0xff]).buffer;
  const frame = readVideoFrame(data);
  expect(frame).toEqual({ width: 1920, height: 1080, image: new Uint8Array([0xff]) });
  expect(frame?.image.buffer).toBe(data);
  expect(readVideoFrame(new Uint8Array(header).buffer)).toBeUndefined();
  expect(readVideoFrame('frame')).toBeUndefined();
});
