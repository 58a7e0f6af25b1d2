// Turns a picked image file into a logo that can be sent, and reads its colours.
import { ACCEPTED_LOGO_TYPES, LOGO_MAX_BYTES } from '#/api/organizations';
import { base64ToBytes } from '#/common/base64';
import { fileInfo, readBase64, readChunk } from '#/files/phone/storage';
import { decodeImage } from '#/platform/picture/stillImage';
import type { Size, StillImage } from '#/platform/picture/stillImageTypes';
import { type DominantColors, extractDominantColors } from './dominantColors';
import { compressToTarget, computeTargetDimensions } from './fitLogo';

const SAMPLE_SIDE = 128;

export type ProcessedLogo = {
  dataUrl: string;
  bytes: number;
  wasResized: boolean;
  colors: DominantColors | null;
};

function base64Bytes(base64: string): number {
  const padding = base64.endsWith('==') ? 2 : Number(base64.endsWith('='));
  return Math.floor((base64.length * 3) / 4) - padding;
}

/** What an image is by its first bytes. A picker goes by the file's name, and an encoder that lacks the
 * type asked for gives another without a word. */
function trueType(bytes: Uint8Array): string {
  const head = String.fromCharCode(...bytes.subarray(0, 12));
  if (head.startsWith('\x89PNG')) return 'image/png';
  if (head.startsWith('\xff\xd8\xff')) return 'image/jpeg';
  if (head.startsWith('RIFF') && head.endsWith('WEBP')) return 'image/webp';
  throw new Error('type');
}

function sampleColors(image: StillImage): DominantColors | null {
  const size = computeTargetDimensions(image.width, image.height, SAMPLE_SIDE);
  try {
    return extractDominantColors(image.pixelsAt(size), size.width, size.height);
  } catch {
    return null;
  }
}

/** `size` is 0 when the picker tells none. Fails with the message "type" for what is no usable image. */
export async function processLogoAsset(
  uri: string,
  mimeType: string,
  size: number,
): Promise<ProcessedLogo> {
  if (!ACCEPTED_LOGO_TYPES.includes(mimeType)) throw new Error('type');
  const file = await readChunk(uri, 0, (await fileInfo(uri)).size);
  const type = trueType(file);
  const image = await decodeImage(file).catch(() => {
    throw new Error('type');
  });
  try {
    const colors = sampleColors(image);
    if (size > 0 && Math.max(size, file.length) <= LOGO_MAX_BYTES) {
      const dataUrl = `data:${type};base64,${await readBase64(uri)}`;
      return { dataUrl, bytes: file.length, wasResized: false, colors };
    }
    const encodeAt = async (target: Size, quality: number) => {
      const base64 = image.encodeAt(target, quality);
      return { base64, bytes: base64Bytes(base64) };
    };
    const { base64, bytes } = await compressToTarget(image.width, image.height, encodeAt);
    const dataUrl = `data:${trueType(base64ToBytes(base64.slice(0, 16)))};base64,${base64}`;
    return { dataUrl, bytes, wasResized: true, colors };
  } finally {
    image.release();
  }
}
