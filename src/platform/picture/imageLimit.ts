// How large an image from outside may be. A small file may claim any number of pixels, and each takes
// four bytes as soon as it shows: Android ends an app that asks for more than the phone has.
import type { Size } from './stillImageTypes';

const MOST_PIXELS = 64 * 1024 * 1024;

export function isTooLarge({ width, height }: Size): boolean {
  return width * height > MOST_PIXELS;
}

/** How GIF, BMP, ICO and both kinds of TIFF begin. HEIF and AVIF say "ftyp" after four bytes. */
const OTHER_FORMATS = ['GIF8', 'BM', '\0\0\x01\0', 'II*\0', 'MM\0*'];

/** An image that Android can show, and whose size isn't read here. */
function isOfOtherFormat(file: Uint8Array): boolean {
  const start = String.fromCharCode(...file.subarray(0, 8));
  return start.endsWith('ftyp') || OTHER_FORMATS.some((format) => start.startsWith(format));
}

/** For what goes to the system's own image view: that shrinks a large image, but may first decode all
 * of it. Nobody means to send more formats than `claimedSize` reads, so any other is refused. */
export function claimsTooMuch(file: Uint8Array): boolean {
  const size = claimedSize(file);
  return size ? isTooLarge(size) : isOfOtherFormat(file);
}

/** What the header of a JPEG, PNG or WebP file says; null for any other. */
export function claimedSize(file: Uint8Array): Size | null {
  const view = new DataView(file.buffer, file.byteOffset, file.byteLength);
  try {
    if (view.getUint16(0) === 0xffd8) return jpegSize(view);
    if (view.getUint32(0) === 0x89504e47) {
      return { width: view.getUint32(16), height: view.getUint32(20) };
    }
    return textAt(view, 0) === 'RIFF' && textAt(view, 8) === 'WEBP' ? webpSize(view) : null;
  } catch {
    // The file ends before its size.
    return null;
  }
}

const textAt = (file: DataView, at: number) =>
  String.fromCharCode(...[0, 1, 2, 3].map((step) => file.getUint8(at + step)));

function jpegSize(file: DataView): Size {
  let at = 2;
  while (true) {
    const marker = file.getUint8(at + 1);
    if (file.getUint8(at) !== 0xff || marker === 0 || marker === 0xff) {
      // Decoders look for the next marker wherever a segment ends.
      at += 1;
    } else if (marker === 0x01 || (marker >= 0xd0 && marker <= 0xd7)) {
      // These stand alone.
      at += 2;
    } else if (marker >= 0xc0 && marker <= 0xcf && marker !== 0xc4 && marker !== 0xcc) {
      return { width: file.getUint16(at + 7), height: file.getUint16(at + 5) };
    } else {
      at += 2 + Math.max(2, file.getUint16(at + 2));
    }
  }
}

function webpSize(file: DataView): Size | null {
  switch (textAt(file, 12)) {
    case 'VP8X': {
      const side = (at: number) => 1 + file.getUint16(at, true) + (file.getUint8(at + 2) << 16);
      return { width: side(24), height: side(27) };
    }
    case 'VP8L': {
      const sides = file.getUint32(21, true);
      return { width: 1 + (sides & 0x3fff), height: 1 + ((sides >> 14) & 0x3fff) };
    }
    case 'VP8 ':
      return {
        width: file.getUint16(26, true) & 0x3fff,
        height: file.getUint16(28, true) & 0x3fff,
      };
    default:
      return null;
  }
}
