// Quiet hills under a wide sky, drawn once a display.
import { type Canvas, createCanvas } from '@napi-rs/canvas';

interface Hues {
  sky: readonly [string, string, string];
  sun: string;
  /**
   * From the farthest to the nearest, since each hill is painted over the ones before it.
   */
  hills: readonly string[];
}

export const MORNING: Hues = {
  sky: ['#8fb4c9', '#c9dcdc', '#f3e6d3'],
  sun: '#fff4dd',
  hills: ['#b7cdc9', '#8fb0ab', '#66908c', '#436e6d'],
};

export const EVENING: Hues = {
  sky: ['#4d5f86', '#9c8fae', '#efc7ac'],
  sun: '#ffe3c4',
  hills: ['#8d86a6', '#6c6a8d', '#4e5375', '#363f5b'],
};

export function drawWallpaper(width: number, height: number, hues: Hues): Canvas {
  const canvas = createCanvas(width, height);
  const g = canvas.getContext('2d');
  const sky = g.createLinearGradient(0, 0, 0, height);
  hues.sky.forEach((colour, index) => {
    // Three colours land at 0, 0.5 and 1; a fourth would give 1.5, beyond the range a stop may
    // have.
    sky.addColorStop(index / 2, colour);
  });
  g.fillStyle = sky;
  g.fillRect(0, 0, width, height);
  g.fillStyle = hues.sun;
  g.beginPath();
  g.arc(width * 0.72, height * 0.4, height * 0.07, 0, 2 * Math.PI);
  g.fill();
  hues.hills.forEach((colour, index) => {
    // On a height of 1080 the first hill's middle line lies at about 605 and the fourth's at about
    // 961.
    const base = height * (0.56 + index * 0.11);
    g.fillStyle = colour;
    g.beginPath();
    g.moveTo(0, height);
    // The widths in use are multiples of 8, so the last point falls on the right edge. With
    // another width the outline would slope from the last point to the lower corner.
    for (let x = 0; x <= width; x += 8) {
      const slow = Math.sin((x / width) * (3 + index) + index * 2.1);
      const quick = Math.sin((x / width) * (9 + index * 2) + index);
      g.lineTo(x, base + height * (0.045 * slow + 0.014 * quick));
    }
    g.lineTo(width, height);
    g.fill();
  });
  return canvas;
}

/** A small picture to copy, as a PNG file. */
export function drawSamplePicture(): Uint8Array {
  return drawWallpaper(640, 400, EVENING).toBuffer('image/png');
}
