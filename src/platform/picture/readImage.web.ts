// The one way in for an encoded image from outside.
import { claimedSize, isTooLarge } from './imageLimit';

/** Null for what is no image, or one too large to hold. */
export async function readImage(bytes: Uint8Array<ArrayBuffer>): Promise<ImageBitmap | null> {
  const size = claimedSize(bytes);
  if (!size || isTooLarge(size)) return null;
  // The browser decodes it on a thread of its own.
  return createImageBitmap(new Blob([bytes])).catch(() => null);
}
