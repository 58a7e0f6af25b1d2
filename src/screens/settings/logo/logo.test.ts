/*
 * Checks the way of a logo from plain arithmetic to whole files. Size, compression and colour
 * rules are tested as functions with made-up input; picked files then go through processLogoAsset
 * from a fake disk. Those last tests also count the native objects left undisposed, after success
 * and after refusal.
 */
import { stripedJpeg, undisposed } from '../../../../tests/unit/native/nativeSkia';
import { CACHE, phoneDisk } from '../../../../tests/unit/phoneDisk';
import { extractDominantColors } from './dominantColors';
import { compressToTarget, computeTargetDimensions } from './fitLogo';
import { processLogoAsset } from './processLogo';

// In the last row the short side scales to 0.128 and is held at one pixel.
test.each([
  [0, 100, 512, 512],
  [300, 200, 300, 200],
  [1000, 10, 512, 5],
  [4000, 1, 512, 1],
])('%d × %d becomes %d × %d', (fromWidth, fromHeight, width, height) => {
  expect(computeTargetDimensions(fromWidth, fromHeight)).toEqual({ width, height });
});

test.each([
  [2000, 1000, ['512×256', '384×192', '288×144', '216×108', '162×81', '122×61']],
  [80, 80, ['80×80']],
])('%d × %d that never fits gives its earliest smallest attempt', async (width, height, sizes) => {
  const tried: string[] = [];
  const best = await compressToTarget(width, height, async (size, quality) => {
    tried.push(`${size.width}×${size.height}`);
    // The qualities 0.92, 0.8 and 0.65 give the larger result, the other three the smaller. The
    // first of the smaller ones is 0.5 at the full size, and equal later ones must not replace it.
    return { base64: '', bytes: quality > 0.5 ? 400_000 : 300_000 };
  });
  expect(tried).toEqual(sizes.flatMap((size) => Array(6).fill(size)));
  expect([`${best.width}×${best.height}`, best.quality]).toEqual([sizes[0], 0.5]);
});

const times = (count: number, ...rgba: number[]): number[] => Array(count).fill(rgba).flat();

// Red is dark, so its variant moves 35% towards 255: 0 becomes 89, or 59 in hex. Yellow is light
// and moves towards 0: 200 becomes 130, or 82. The two reds lie about 17 apart, under the 60
// needed, so the second colour is derived. The last row sits exactly on the limits for white and
// black and one below that for alpha.
test.each([
  ['red alone', times(4, 255, 0, 0, 255), '#ff0000', '#ff5959'],
  ['yellow alone', times(4, 255, 200, 0, 255), '#ffc800', '#a68200'],
  [
    'green and more blue',
    [...times(3, 0, 255, 0, 255), ...times(7, 0, 0, 255, 128)],
    '#0000ff',
    '#00ff00',
  ],
  [
    'two close reds',
    [...times(6, 200, 30, 30, 255), ...times(4, 210, 40, 40, 255)],
    '#c81e1e',
    '#db6d6d',
  ],
  ['white, black and clear', [235, 235, 235, 255, 18, 18, 18, 255, 255, 0, 0, 127], null, null],
])('the colours of %s', (_, pixels, primary, secondary) => {
  expect(extractDominantColors(pixels, pixels.length / 4, 1)).toEqual(
    primary && { primary, secondary },
  );
});

describe('a picked file', () => {
  const FILE = `${CACHE}picked`;
  const red = (length: number) => stripedJpeg(600, 600, ['#ff0000'], length);

  // The columns are the real length, the length the picker tells, the type that comes out and
  // whether it was encoded anew. Every file is handed over as a PNG, so the first row shows that
  // the type follows the content. 262,144 bytes still pass untouched.
  test.each([
    ['of the largest size, named as another type', 262_144, 262_144, 'image/jpeg', false],
    ['one byte larger', 262_145, 262_145, 'image/webp', true],
    ['larger than its picker says', 300_000, 100, 'image/webp', true],
    ['of a size not told', 100, 0, 'image/webp', true],
  ])('%s', async (_, length, told, type, wasResized) => {
    phoneDisk.put(FILE, red(length));
    const logo = await processLogoAsset(FILE, 'image/png', told);
    const [head, base64 = ''] = logo.dataUrl.split(',');
    expect([head, logo.wasResized]).toEqual([`data:${type};base64`, wasResized]);
    // Counts the decoded bytes, not the longer base64 text.
    expect(logo.bytes).toBe(Buffer.from(base64, 'base64').length);
    expect(logo.bytes).toBeLessThanOrEqual(262_144);
    expect([logo.colors?.primary, undisposed.size]).toEqual(['#ff0000', 0]);
  });

  // The second case carries GIF bytes under a PNG type, and the third has nearly 200 million
  // pixels. All four must fail with the same one-word message.
  test.each([
    ['of a type that is not taken', 'image/gif', red(0)],
    ['that is no image', 'image/png', new TextEncoder().encode('GIF89a')],
    [
      'of more pixels than a phone can hold',
      'image/jpeg',
      stripedJpeg(16_320, 12_240, ['#ff0000']),
    ],
    ['whose body is damaged', 'image/jpeg', red(0).slice(0, 13)],
  ])('%s is refused', async (_, type, content) => {
    phoneDisk.put(FILE, content);
    await expect(processLogoAsset(FILE, type, content.length)).rejects.toThrow(/^type$/);
    expect(undisposed.size).toBe(0);
  });
});
