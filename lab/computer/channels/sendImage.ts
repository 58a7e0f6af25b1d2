// Hands a copied picture to a viewer over the "clip" channel, piece by piece.
import type { Peer } from '../peer/Peer.ts';

const PIECE = 16_384;
let count = 0;

export function sendImage(peer: Peer, image: Uint8Array): void {
  count += 1;
  const id = `image-${count}`;
  peer.send('clip', JSON.stringify({ t: 'img', id, total: image.length }));
  for (let start = 0; start < image.length; start += PIECE) {
    peer.send('clip', image.subarray(start, start + PIECE));
  }
  peer.send('clip', JSON.stringify({ t: 'end', id }));
}
