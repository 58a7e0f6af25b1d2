// One still image of the remote picture, as the "video" channel carries it: a short header, then a
// complete JPEG.
import { type Binary, bytesOf } from '#/common/binary';

type VideoFrame = { width: number; height: number; image: Binary };

/** Bytes 0-3 are the host's own; width and height follow, each 32 bits, lowest byte first. An encoded
 * frame can be cut after them: 12 bytes are 16 letters. */
const HEADER_BYTES = 12;

/** The frame, whose image is a view on the received bytes, or nothing when none is in there. */
export function readVideoFrame(data: Binary): VideoFrame | undefined {
  if (data.length <= HEADER_BYTES) return undefined;
  const { buffer, byteOffset } = bytesOf(data.subarray(0, HEADER_BYTES));
  const header = new DataView(buffer, byteOffset);
  return {
    width: header.getUint32(4, true),
    height: header.getUint32(8, true),
    image: data.subarray(HEADER_BYTES),
  };
}
