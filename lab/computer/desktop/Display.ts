// One display with its windows, from the wallpaper up to the taskbar.
import type { Canvas } from '@napi-rs/canvas';
import type { AppWindow } from './AppWindow.ts';
import { ACCENT, type Area, fillRounded, holds, type Painter, write } from './paint.ts';
import type { Widget } from './Widget.ts';

const BAR_HEIGHT = 56;

export class Display {
  readonly id: number;
  readonly width: number;
  readonly height: number;
  readonly isPrimary: boolean;
  /** The last one lies on top. */
  readonly windows: AppWindow[];
  readonly #wallpaper: Canvas;
  readonly #onBar: readonly AppWindow[];

  constructor(id: number, wallpaper: Canvas, windows: AppWindow[]) {
    this.id = id;
    this.width = wallpaper.width;
    this.height = wallpaper.height;
    this.isPrimary = id === 1;
    this.windows = windows;
    this.#wallpaper = wallpaper;
    this.#onBar = [...windows];
  }

  windowAt(x: number, y: number): AppWindow | undefined {
    return this.windows.findLast((window) => !window.hidden && holds(window, x, y));
  }

  /** The window whose mark on the taskbar lies here. */
  markAt(x: number, y: number): AppWindow | undefined {
    return this.#onBar.find((_, index) => holds(this.#markArea(index), x, y));
  }

  isOnBar(y: number): boolean {
    return y >= this.height - BAR_HEIGHT;
  }

  paint(g: Painter, active: AppWindow | null, focus: Widget | null): void {
    g.drawImage(this.#wallpaper, 0, 0);
    for (const window of this.windows) {
      if (!window.hidden) window.paint(g, window === active, focus);
    }
    this.#paintBar(g, active);
  }

  paintVisitors(g: Painter, visitors: readonly string[]): void {
    if (!this.isPrimary || visitors.length === 0) return;
    const middle = this.height - BAR_HEIGHT / 2;
    const writing = { align: 'center', colour: '#ffd9a0', size: 16 } as const;
    write(g, visitors.join('   ·   '), this.width * 0.58, middle, writing);
  }

  #paintBar(g: Painter, active: AppWindow | null): void {
    const top = this.height - BAR_HEIGHT;
    const middle = top + BAR_HEIGHT / 2;
    g.fillStyle = '#27343d';
    g.fillRect(0, top, this.width, BAR_HEIGHT);
    g.strokeStyle = '#e9efe9';
    g.lineWidth = 4;
    g.beginPath();
    g.arc(34, middle, 11, Math.PI * 0.75, Math.PI * 2.25);
    g.stroke();
    this.#onBar.forEach((window, index) => {
      const area = this.#markArea(index);
      if (!window.hidden) fillRounded(g, area, 8, window === active ? '#41535e' : '#33434d');
      fillRounded(g, { x: area.x + 12, y: middle - 6, width: 12, height: 12 }, 3, ACCENT);
      write(g, window.title, area.x + 34, middle, { colour: '#e9efe9', size: 16 });
    });
    const now = new Date();
    const colour = '#e9efe9';
    const time = now.toLocaleTimeString('en-GB');
    const date = now.toLocaleDateString('en-GB', {
      weekday: 'short',
      day: 'numeric',
      month: 'long',
    });
    write(g, time, this.width - 24, middle - 10, { align: 'right', colour, size: 17 });
    write(g, date, this.width - 24, middle + 12, { align: 'right', colour, size: 14 });
  }

  #markArea(index: number): Area {
    return {
      x: 70 + index * 178,
      y: this.height - BAR_HEIGHT + 8,
      width: 168,
      height: BAR_HEIGHT - 16,
    };
  }
}
