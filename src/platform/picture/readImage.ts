// The one way in for an encoded image from outside.
import { type SkImage, Skia } from '@shopify/react-native-skia';
import { type Binary, EncodedBytes } from '#/common/binary';
import { isTooLarge } from './imageLimit';

/** Null for what is no image, or one too large to hold. */
export function readImage(encoded: Binary): SkImage | null {
  const data =
    encoded instanceof EncodedBytes
      ? Skia.Data.fromBase64(encoded.base64)
      : // The library reads the whole buffer behind a view, so the image gets a buffer of its own.
        Skia.Data.fromBytes(encoded.slice());
  const image = Skia.Image.MakeImageFromEncoded(data);
  data.dispose();
  // So far only the header was read: the pixels take their memory when the image is first used.
  if (!image || !isTooLarge({ width: image.width(), height: image.height() })) return image;
  image.dispose();
  return null;
}
