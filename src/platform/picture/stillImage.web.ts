// Scales, reads and encodes an image file on a canvas.
import { readImage } from './readImage';
import type { Size, StillImage } from './stillImageTypes';

/**
 * The full-size bitmap stays open for later copies until `release` closes it; drawing from it
 * after that throws.
 */
export async function decodeImage(bytes: Uint8Array<ArrayBuffer>): Promise<StillImage> {
  const image = await readImage(bytes);
  if (!image) throw new Error('Not an image');
  return {
    width: image.width,
    height: image.height,
    pixelsAt: (size) => copyOf(image, size).getImageData(0, 0, size.width, size.height).data,
    // Cuts through the first comma, so `data:image/webp;base64,AAAA` leaves `AAAA`.
    encodeAt: (size, quality) =>
      copyOf(image, size).canvas.toDataURL('image/webp', quality).replace(/^.*?,/, ''),
    release: () => image.close(),
  };
}

/**
 * Each call fills a new canvas, stretching width and height separately: 400×200 asked for at
 * 100×100 comes out squeezed.
 */
function copyOf(image: ImageBitmap, { width, height }: Size): CanvasRenderingContext2D {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('No canvas for a copy of the image');
  // Affects only later drawing, so it precedes `drawImage`.
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, width, height);
  return context;
}
