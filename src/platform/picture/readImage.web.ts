// The one way in for an encoded image from outside.
import { type Binary, bytesOf } from '#/common/binary';
import { claimedSize, isTooLarge } from './imageLimit';

/** Null for what is no image, or one too large to hold. */
export async function readImage(encoded: Binary): Promise<ImageBitmap | null> {
  const bytes = bytesOf(encoded);
  const size = claimedSize(bytes);
  if (!size || isTooLarge(size)) return null;
  // The browser decodes it on a thread of its own.
  return createImageBitmap(new Blob([bytes])).catch(() => null);
}
