// The desktop's colours and the few strokes that everything on it is drawn with.
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';

export type Painter = SKRSContext2D;

export interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

const INK = '#2b3138';
export const FAINT_INK = '#6d7680';
export const PAPER = '#fdfcf9';
export const FRAME = '#ebe7de';
export const LINE = '#d5d0c5';
export const ACCENT = '#2f7f79';
export const SELECTION = '#b9dedb';

const FONT = '"Noto Sans", "DejaVu Sans", "Segoe UI", Helvetica, sans-serif';

/**
 * The right and lower edges are outside: an area at x 20 with width 270 holds 20 but not 290, so
 * two areas that touch never both hold a place.
 */
export const holds = (area: Area, x: number, y: number) =>
  x >= area.x && y >= area.y && x < area.x + area.width && y < area.y + area.height;

export function fillRounded(g: Painter, area: Area, radius: number, colour: string): void {
  g.fillStyle = colour;
  g.beginPath();
  g.roundRect(area.x, area.y, area.width, area.height, radius);
  g.fill();
}

export function strokeRounded(g: Painter, area: Area, radius: number, colour: string): void {
  g.strokeStyle = colour;
  g.lineWidth = 1;
  g.beginPath();
  // Half a pixel inwards puts the line of width 1 on whole pixels and inside the area: from 20 to
  // 290 the path runs from 20.5 to 289.5.
  g.roundRect(area.x + 0.5, area.y + 0.5, area.width - 1, area.height - 1, radius);
  g.stroke();
}

interface Writing {
  size?: number;
  bold?: boolean;
  colour?: string;
  align?: 'left' | 'center' | 'right';
}

/** Writes one line whose middle runs through y. */
export function write(g: Painter, text: string, x: number, y: number, writing: Writing = {}): void {
  // A colour passed as undefined also becomes INK, which PushButton relies on while it is up.
  const { size = 17, bold = false, colour = INK, align = 'left' } = writing;
  g.font = `${bold ? '600 ' : ''}${size}px ${FONT}`;
  g.fillStyle = colour;
  g.textAlign = align;
  g.textBaseline = 'middle';
  g.fillText(text, x, y);
}

/**
 * Serves only to measure, so text can be wrapped and places found without a painter.
 */
const ruler = createCanvas(1, 1).getContext('2d');

export function widthOf(text: string, size: number): number {
  // Has to match the font that write() sets, or carets and marks drift from the letters; it
  // measures the regular weight, not bold.
  ruler.font = `${size}px ${FONT}`;
  return ruler.measureText(text).width;
}
