// The two colours that stand for a logo: its commonest one, and the next that is clearly another.
const LEAST_ALPHA = 128;
const NEAR_WHITE = 235;
const NEAR_BLACK = 18;
const DISTINCT = 60;
const DARK_BELOW = 128;
const VARIANT_SHIFT = 0.35;

/** Each as "#rrggbb". */
export type DominantColors = { primary: string; secondary: string };

type Rgb = { r: number; g: number; b: number };

/** The ground and the lettering of a logo say nothing of a brand. */
function isIgnorable({ r, g, b }: Rgb, alpha: number): boolean {
  return alpha < LEAST_ALPHA || Math.min(r, g, b) >= NEAR_WHITE || Math.max(r, g, b) <= NEAR_BLACK;
}

const distance = (one: Rgb, other: Rgb) =>
  Math.hypot(one.r - other.r, one.g - other.g, one.b - other.b);

const relativeLuminance = ({ r, g, b }: Rgb) => 0.2126 * r + 0.7152 * g + 0.0722 * b;

/** A dark colour lightened, a light one darkened. */
function deriveVariant(color: Rgb): Rgb {
  const target = relativeLuminance(color) < DARK_BELOW ? 255 : 0;
  const shift = (channel: number) => channel + (target - channel) * VARIANT_SHIFT;
  return { r: shift(color.r), g: shift(color.g), b: shift(color.b) };
}

function toHex({ r, g, b }: Rgb): string {
  const digits = (channel: number) => Math.round(channel).toString(16).padStart(2, '0');
  return `#${digits(r)}${digits(g)}${digits(b)}`;
}

/** `pixels` are red, green, blue and alpha. Null when none of them counts. */
export function extractDominantColors(
  pixels: ArrayLike<number>,
  width: number,
  height: number,
): DominantColors | null {
  const buckets = new Map<number, Rgb & { count: number }>();
  for (let at = 0; at < width * height * 4; at += 4) {
    const pixel = { r: pixels[at] ?? 0, g: pixels[at + 1] ?? 0, b: pixels[at + 2] ?? 0 };
    if (isIgnorable(pixel, pixels[at + 3] ?? 0)) continue;
    const key = ((pixel.r >> 3) << 10) | ((pixel.g >> 3) << 5) | (pixel.b >> 3);
    const sums = buckets.get(key) ?? { r: 0, g: 0, b: 0, count: 0 };
    sums.r += pixel.r;
    sums.g += pixel.g;
    sums.b += pixel.b;
    sums.count += 1;
    buckets.set(key, sums);
  }
  const [primary, ...others] = [...buckets.values()]
    .sort((one, other) => other.count - one.count)
    .map(({ r, g, b, count }) => ({ r: r / count, g: g / count, b: b / count }));
  if (!primary) return null;
  const secondary = others.find((color) => distance(color, primary) >= DISTINCT);
  return { primary: toHex(primary), secondary: toHex(secondary ?? deriveVariant(primary)) };
}
