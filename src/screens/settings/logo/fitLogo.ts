// Makes a logo small enough to send: first by a lower quality, then by fewer pixels.
import { LOGO_MAX_BYTES } from '#/api/organizations';
import type { Size } from '#/platform/picture/stillImageTypes';

const MAX_LOGO_DIMENSION = 512;
const MIN_LOGO_DIMENSION = 96;
const QUALITY_STEPS = [0.92, 0.8, 0.65, 0.5, 0.35, 0.2];
const SHRINK = 0.75;

type EncodedImage = { base64: string; bytes: number };

type Attempt = EncodedImage & Size & { quality: number };

export function computeTargetDimensions(
  width: number,
  height: number,
  largestSide = MAX_LOGO_DIMENSION,
): Size {
  // A size that is not known gives a full square, which also avoids dividing by zero.
  if (width <= 0 || height <= 0) return { width: largestSide, height: largestSide };
  // The cap of 1 keeps small pictures from being enlarged. 1000 × 10 is scaled by 0.512 to 512 ×
  // 5.
  const scale = Math.min(1, largestSide / Math.max(width, height));
  const scaled = (side: number) => Math.max(1, Math.round(side * scale));
  return { width: scaled(width), height: scaled(height) };
}

/** The first attempt within the budget; where there is none, the smallest. */
export async function compressToTarget(
  width: number,
  height: number,
  encode: (size: Size, quality: number) => Promise<EncodedImage>,
  budget = LOGO_MAX_BYTES,
  largestSide = MAX_LOGO_DIMENSION,
): Promise<Attempt> {
  const attempts: Attempt[] = [];
  let size = computeTargetDimensions(width, height, largestSide);
  // The body runs before the test, so a picture under the smallest side still gets one round, and
  // reduce below has at least one attempt to start from.
  do {
    for (const quality of QUALITY_STEPS) {
      const attempt = { ...(await encode(size, quality)), ...size, quality };
      if (attempt.bytes <= budget) return attempt;
      attempts.push(attempt);
    }
    // From 512 the longer side goes 384, 288, 216, 162, 122; the next would be 92, which ends the
    // loop.
    size = computeTargetDimensions(
      Math.round(size.width * SHRINK),
      Math.round(size.height * SHRINK),
      largestSide,
    );
  } while (Math.max(size.width, size.height) >= MIN_LOGO_DIMENSION);
  // The strict comparison keeps the earlier of two equals, the one with more pixels or the higher
  // quality.
  return attempts.reduce((best, attempt) => (attempt.bytes < best.bytes ? attempt : best));
}
