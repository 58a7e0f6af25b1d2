// Stands in for the Base64 of the WebRTC library alone (metro.config.cjs, jest.config.cjs), which would read
// every arriving message letter by letter: on a phone that takes longer than a picture may.
import { bytesToBase64 } from '#/common/base64';
import { EncodedBytes } from '#/common/binary';

/** The library hands on what it finds under `buffer`. */
export const toByteArray = (base64: string) => ({ buffer: new EncodedBytes(base64) });

export const fromByteArray = bytesToBase64;
