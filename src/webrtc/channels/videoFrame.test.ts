import { EncodedBytes } from '#/common/binary';
import { readVideoFrame } from './videoFrame';

const header = [9, 9, 9, 9, 0x80, 0x07, 0, 0, 0x38, 0x04, 0, 0];
const encoded = (bytes: number[]) => new EncodedBytes(Buffer.from(bytes).toString('base64'));

test('a frame has its size and an image that is a view on the received bytes', () => {
  const data = new Uint8Array([...header, 0xff]);
  const frame = readVideoFrame(data);
  expect(frame).toEqual({ width: 1920, height: 1080, image: new Uint8Array([0xff]) });
  expect(frame?.image).toHaveProperty('buffer', data.buffer);
  expect(readVideoFrame(new Uint8Array(header))).toBeUndefined();
});

test('so has one that came as text, and its image stays text', () => {
  for (const image of [[0xff], [0xff, 0xd8], [0xff, 0xd8, 0xff]]) {
    const frame = readVideoFrame(encoded([...header, ...image]));
    expect(frame).toMatchObject({ width: 1920, height: 1080, image: { length: image.length } });
    expect(frame?.image).toHaveProperty('base64', encoded(image).base64);
  }
  expect(readVideoFrame(encoded(header))).toBeUndefined();
});
