import { createCanvas } from '@napi-rs/canvas';
import { claimedSize } from './imageLimit';

const canvas = createCanvas(300, 200);
const jpeg = canvas.toBuffer('image/jpeg', 80);
const webp = (quality: number) => canvas.toBuffer('image/webp', quality);

/** The image alone, without the chunks that tell of colours. */
function plain(file: Buffer, chunk: string): Buffer {
  return Buffer.concat([file.subarray(0, 12), file.subarray(file.indexOf(chunk))]);
}

/** Begins with bytes that a decoder passes over on its way to the size. */
const jpegWith = (...bytes: number[]) =>
  Buffer.concat([jpeg.subarray(0, 2), Buffer.from(bytes), jpeg.subarray(2)]);

test.each([
  ['PNG', canvas.toBuffer('image/png')],
  ['JPEG', jpeg],
  ['JPEG with stray bytes', jpegWith(0, 0xff, 0, 7, 0xff, 0xd0, 0xff, 0xff)],
  ['JPEG with a segment of no length', jpegWith(0xff, 0xe5, 0, 0)],
  ['WebP with colours', webp(80)],
  ['WebP', plain(webp(80), 'VP8 ')],
  ['lossless WebP', plain(webp(100), 'VP8L')],
])('a %s tells its size before it is decoded', (_, file) => {
  expect(claimedSize(file)).toEqual({ width: 300, height: 200 });
  expect(claimedSize(file.subarray(0, 20))).toBeNull();
});
