// An organisation's colour, made soft enough to lie behind its name in either theme.
type Rgb = { r: number; g: number; b: number };
type BrandTint = { backgroundColor: string; borderColor: string; alpha: number };

const HEX = /^#?([0-9a-f]{6}|[0-9a-f]{3})$/i;

export function parseHexColor(text: string | null | undefined): Rgb | null {
  const digits = HEX.exec(text?.trim() ?? '')?.[1];
  if (!digits) return null;
  const six = digits.length === 6 ? digits : digits.replace(/./g, '$&$&');
  const channel = (at: number) => Number.parseInt(six.slice(at, at + 2), 16);
  return { r: channel(0), g: channel(2), b: channel(4) };
}

/** How bright a colour looks, from 0 to 1, as WCAG 2.0 reckons it. */
function relativeLuminance({ r, g, b }: Rgb): number {
  const linear = (channel: number) => {
    const share = channel / 255;
    return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  };
  return 0.2126 * linear(r) + 0.7152 * linear(g) + 0.0722 * linear(b);
}

export function brandTint(text: string | null | undefined): BrandTint | null {
  const color = parseHexColor(text);
  if (!color) return null;
  const { r, g, b } = color;
  const alpha = relativeLuminance(color) >= 0.5 ? 0.1 : 0.12;
  const hex = [r, g, b].map((channel) => channel.toString(16).padStart(2, '0')).join('');
  return { backgroundColor: `rgba(${r}, ${g}, ${b}, ${alpha})`, borderColor: `#${hex}`, alpha };
}
