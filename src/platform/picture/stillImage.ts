// Scales, reads and encodes an image file, all in the processor's own memory.
import {
  AlphaType,
  ColorType,
  FilterMode,
  ImageFormat,
  MipmapMode,
  type SkImage,
  Skia,
} from '@shopify/react-native-skia';
import { readImage } from './readImage';
import type { Size, StillImage } from './stillImageTypes';

/** Rejects what does not decode, or is too large to. */
export async function decodeImage(bytes: Uint8Array<ArrayBuffer>): Promise<StillImage> {
  const encoded = readImage(bytes);
  // A damaged body shows here, and the work is done once.
  const image = encoded?.makeNonTextureImage();
  encoded?.dispose();
  if (!image) throw new Error('Not an image');
  return {
    width: image.width(),
    height: image.height(),
    pixelsAt: (size) =>
      fromCopy(image, size, (copy) =>
        copy.readPixels(0, 0, {
          ...size,
          colorType: ColorType.RGBA_8888,
          alphaType: AlphaType.Unpremul,
        }),
      ),
    encodeAt: (size, quality) =>
      fromCopy(image, size, (copy) => copy.encodeToBase64(ImageFormat.WEBP, quality * 100)),
    release: () => image.dispose(),
  };
}

function fromCopy<Value>(image: SkImage, size: Size, take: (copy: SkImage) => Value | null): Value {
  const surface = Skia.Surface.Make(size.width, size.height);
  if (!surface) throw new Error('No memory for a copy of the image');
  const canvas = surface.getCanvas();
  // Drawing into a rectangle would leave the mipmaps out, and thin lines of a large image with them.
  canvas.scale(size.width / image.width(), size.height / image.height());
  canvas.drawImageOptions(image, 0, 0, FilterMode.Linear, MipmapMode.Linear);
  const copy = surface.makeImageSnapshot();
  try {
    const value = take(copy);
    if (!value) throw new Error('The copy of the image could not be read');
    return value;
  } finally {
    copy.dispose();
    surface.dispose();
  }
}
