import { ClipboardImageReceiver, MAX_CLIP_IMAGE_BYTES } from './ClipboardImageReceiver';

const img = (total: unknown, id = 'a') => JSON.stringify({ t: 'img', id, total });
const end = (id = 'a') => JSON.stringify({ t: 'end', id });
const bytes = (...values: number[]) => new Uint8Array(values);

function receive(arrivals: (string | Uint8Array<ArrayBuffer>)[]) {
  const images: number[][] = [];
  const log = jest.fn();
  const receiver = new ClipboardImageReceiver((image) => images.push([...image]), log);
  for (const arrival of arrivals) {
    if (typeof arrival === 'string') receiver.onString(arrival);
    else receiver.onBinary(arrival);
  }
  return { images, logged: log.mock.calls.length };
}

test.each<
  [what: string, arrivals: (string | Uint8Array<ArrayBuffer>)[], images: number[][], logged: number]
>([
  ['in pieces', [img(3), bytes(1, 2), bytes(3), end()], [[1, 2, 3]], 0],
  ['with bytes too few', [img(3), bytes(1, 2), end()], [], 1],
  ['with bytes too many', [img(3), bytes(1, 2), bytes(3, 4), end()], [], 1],
  ['without a size', [img(undefined), bytes(1), end()], [], 1],
  ['of half a byte', [img(0.5), end()], [], 1],
  ['above the limit', [img(MAX_CLIP_IMAGE_BYTES + 1), bytes(1), end()], [], 1],
  ['of the limit', [img(MAX_CLIP_IMAGE_BYTES), bytes(1)], [], 0],
  ['never announced', [bytes(1), end()], [], 0],
  ['cancelled', [img(1), bytes(1), '{"t":"cancel"}', end()], [], 0],
  ['replaced by another', [img(2), bytes(1), img(1, 'b'), bytes(5), end(), end('b')], [[5]], 0],
])('an image %s', (_what, arrivals, images, logged) => {
  expect(receive(arrivals)).toEqual({ images, logged });
});

test('nothing arrives after the end', () => {
  const onImage = jest.fn();
  const receiver = new ClipboardImageReceiver(onImage);
  receiver.onString(img(1));
  receiver.onBinary(bytes(1));
  receiver.dispose();
  receiver.onString(end());
  expect(onImage).not.toHaveBeenCalled();
});
