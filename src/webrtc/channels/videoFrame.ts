// One still image of the remote picture, as the "video" channel carries it: a short header, then a
// complete JPEG.

type VideoFrame = { width: number; height: number; image: Uint8Array<ArrayBuffer> };

/** Bytes 0-3 are the host's own; width and height follow, each 32 bits, lowest byte first. */
const HEADER_BYTES = 12;

/** The frame, whose image is a view on the received bytes, or nothing when none is in there. */
export function readVideoFrame(data: unknown): VideoFrame | undefined {
  if (!(data instanceof ArrayBuffer) || data.byteLength <= HEADER_BYTES) return undefined;
  const header = new DataView(data);
  return {
    width: header.getUint32(4, true),
    height: header.getUint32(8, true),
    image: new Uint8Array(data, HEADER_BYTES),
  };
}
