// The C++ under the drawing library's JavaScript. It paints nothing: a picture is the list of what
// was drawn into it, and an image "decodes" when its bytes begin like a JPEG.
type Rect = { x: number; y: number; width: number; height: number };
type Drawn = { image: Uint8Array; at: Rect } | { outline: string };

/** The images and pictures whose memory the app has not given back. */
export const undisposed = new Set<object>();
/** What each view was given, and what it shows. */
const given = new Map<number, Drawn[]>();
const views = new Map<number, Drawn[]>();
let isDrawing = false;

/** What all the library's views show. */
export const drawn = (): Drawn[] => [...views.values()].flat();

/** What is asked for while a view is drawn is dropped. */
export async function whileDrawing(work: () => Promise<void>): Promise<void> {
  isDrawing = true;
  await work();
  isDrawing = false;
}

export function resetSkia(): void {
  given.clear();
  undisposed.clear();
  views.clear();
}

/** The least that passes for an image of this size. */
export function jpegOf(width: number, height: number): Uint8Array<ArrayBuffer> {
  const side = (pixels: number) => [pixels >> 8, pixels & 0xff];
  return new Uint8Array([0xff, 0xd8, 0xff, 0xc0, 0, 17, 8, ...side(height), ...side(width)]);
}

/** An image of equally high stripes, each a colour such as "#ff0000", padded to a file of this length. */
export function stripedJpeg(width: number, height: number, stripes: string[], length = 0) {
  const paint = Buffer.from(stripes.join('').replaceAll('#', ''), 'hex');
  const bytes = new Uint8Array(Math.max(length, 12 + paint.length));
  bytes.set([...jpegOf(width, height), stripes.length, ...paint]);
  return bytes;
}

class Held<Value> {
  constructor(private readonly held: Value) {
    undisposed.add(this);
  }

  get value(): Value {
    if (!undisposed.has(this)) throw new Error('Attempted to access a disposed object');
    return this.held;
  }

  dispose(): void {
    undisposed.delete(this);
  }
}

const PHONE_MEMORY = 512 * 1024 * 1024;

class Image extends Held<Uint8Array> {
  width = () => Buffer.from(this.value).readUInt16BE(9);
  height = () => Buffer.from(this.value).readUInt16BE(7);
  /** Only now is the body read: one that is cut short gives nothing. */
  makeNonTextureImage = () => {
    this.takePixels();
    return this.value.length >= 12 + 3 * (this.value[11] ?? 0) ? new Image(this.value) : null;
  };

  /** An image has no pixels until it is used. */
  takePixels(): void {
    if (this.width() * this.height() * 4 > PHONE_MEMORY) {
      throw new Error('Android ends the app, which takes more memory than the phone has');
    }
  }
}

const [RGBA_8888, WEBP] = [4, 6];

type PixelForm = { width: number; height: number; colorType: number };

/** What a surface held: the stripes of the image drawn on it, as far as they lie inside it. */
class Snapshot extends Held<{
  width: number;
  height: number;
  image: Uint8Array;
  drawnHeight: number;
}> {
  readPixels(_x: number, _y: number, { width, height, colorType }: PixelForm): Uint8Array {
    if (colorType !== RGBA_8888) unused();
    const { image, drawnHeight } = this.value;
    const pixels = new Uint8Array(width * height * 4);
    for (let at = 0; at < width * Math.min(height, drawnHeight); at += 1) {
      const stripe = 12 + 3 * Math.floor((Math.floor(at / width) / drawnHeight) * (image[11] ?? 0));
      pixels.set([...image.subarray(stripe, stripe + 3), 255], at * 4);
    }
    return pixels;
  }

  /** Two bytes a pixel at the quality 100. */
  encodeToBase64(format: number, quality: number): string {
    const { width, height } = this.value;
    const file = Buffer.alloc(12 + Math.round((width * height * quality) / 50));
    file.write(format === WEBP ? 'RIFF    WEBP' : '\x89PNG', 'latin1');
    return file.toString('base64');
  }
}

class Surface extends Held<{ width: number; height: number }> {
  #scaleY = 1;
  #drawn: { image: Uint8Array; drawnHeight: number } = { image: new Uint8Array(), drawnHeight: 0 };

  getCanvas = () => ({
    scale: (_x: number, y: number) => {
      this.#scaleY *= y;
    },
    drawImageOptions: (image: Image) => {
      this.#drawn = { image: image.value, drawnHeight: Math.round(image.height() * this.#scaleY) };
    },
  });
  makeImageSnapshot = () => new Snapshot({ ...this.value, ...this.#drawn });
}

function PictureRecorder() {
  const list: Drawn[] = [];
  const origin = { x: 0, y: 0, scale: 1 };
  const canvas = {
    translate(x: number, y: number) {
      origin.x += x * origin.scale;
      origin.y += y * origin.scale;
    },
    scale(by: number) {
      origin.scale *= by;
    },
    drawPath: (outline: string) => list.push({ outline }),
    drawImageRectOptions(image: Image, _from: Rect, { x, y, width, height }: Rect) {
      image.takePixels();
      const { scale } = origin;
      const corner = { x: origin.x + x * scale, y: origin.y + y * scale };
      const at = { ...corner, width: width * scale, height: height * scale };
      list.push({ image: image.value, at });
    },
  };
  return {
    beginRecording: () => canvas,
    finishRecordingAsPicture: () => new Held(list),
    dispose() {},
  };
}

function unused(): never {
  throw new Error('This part of the drawing library has no native half in the tests');
}

const PAINT_SETTERS = 'AntiAlias StrokeCap StrokeJoin Color Alphaf Style StrokeWidth'.split(' ');

const SkiaApi = {
  // The whole buffer behind the view, wherever the view begins and ends.
  Data: {
    fromBytes: ({ buffer }: Uint8Array) => new Held(new Uint8Array(buffer).slice()),
    fromBase64: (text: string) => new Held(new Uint8Array(Buffer.from(text, 'base64'))),
  },
  Image: {
    MakeImageFromEncoded: ({ value }: Held<Uint8Array>) =>
      value[0] === 0xff && value[1] === 0xd8 && value.length >= 11 ? new Image(value) : null,
  },
  Surface: {
    Make: (width: number, height: number) =>
      width >= 1 && height >= 1 ? new Surface({ width, height }) : null,
  },
  Path: { MakeFromSVGString: (outline: string) => outline },
  Paint: () => Object.fromEntries(PAINT_SETTERS.map((name) => [`set${name}`, () => {}])),
  Color: (color: string) => color,
  PictureRecorder,
  // The library takes hold of these as it loads.
  Typeface: { MakeFreeTypeFaceFromData: unused },
  AnimatedImage: { MakeAnimatedImageFromEncoded: unused },
  SVG: { MakeFromData: unused },
};

const SkiaViewApi = {
  setJsiProperty(id: number, _name: 'picture', picture: Held<Drawn[]>) {
    given.set(id, picture.value);
    this.requestRedraw(id);
  },
  requestRedraw(id: number) {
    const picture = given.get(id);
    if (picture && !isDrawing) views.set(id, picture);
  },
};

export const skiaModule = {
  install() {
    Object.assign(globalThis, { SkiaApi, SkiaViewApi });
    return true;
  },
};
