// A window with its title and its widgets, drawn once and kept until something in it changes.
import { type Canvas, createCanvas } from '@napi-rs/canvas';
import {
  ACCENT,
  type Area,
  FAINT_INK,
  FRAME,
  fillRounded,
  holds,
  LINE,
  PAPER,
  type Painter,
  strokeRounded,
  write,
} from './paint.ts';
import type { Widget } from './Widget.ts';

export const TITLE_HEIGHT = 44;
const SHADOW = 28;

export class AppWindow implements Area {
  readonly title: string;
  readonly widgets: readonly Widget[];
  readonly width: number;
  readonly height: number;
  x: number;
  y: number;
  hidden = false;
  #picture: Canvas | null = null;
  #drawnFor = '';

  constructor(title: string, area: Area, widgets: readonly Widget[]) {
    this.title = title;
    this.widgets = widgets;
    this.x = area.x;
    this.y = area.y;
    this.width = area.width;
    this.height = area.height;
  }

  widgetAt(x: number, y: number): Widget | undefined {
    return this.widgets.find(({ area }) => holds(area, x - this.x, y - this.y));
  }

  changed(): void {
    this.#drawnFor = '';
  }

  paint(g: Painter, active: boolean, focus: Widget | null): void {
    const state = `${active} ${focus?.name}`;
    if (!this.#picture || this.#drawnFor !== state) {
      this.#picture ??= createCanvas(this.width + 2 * SHADOW, this.height + 2 * SHADOW);
      this.#draw(this.#picture.getContext('2d'), active, focus);
      this.#drawnFor = state;
    }
    g.drawImage(this.#picture, this.x - SHADOW, this.y - SHADOW);
  }

  #draw(g: Painter, active: boolean, focus: Widget | null): void {
    const { width, height } = this;
    const frame = { x: 0, y: 0, width, height };
    g.clearRect(0, 0, width + 2 * SHADOW, height + 2 * SHADOW);
    g.save();
    g.translate(SHADOW, SHADOW);
    g.save();
    g.shadowColor = active ? 'rgba(20, 30, 40, 0.45)' : 'rgba(20, 30, 40, 0.25)';
    g.shadowBlur = 22;
    g.shadowOffsetY = 6;
    fillRounded(g, frame, 12, PAPER);
    g.restore();
    g.fillStyle = FRAME;
    g.beginPath();
    g.roundRect(0, 0, width, TITLE_HEIGHT, [12, 12, 0, 0]);
    g.fill();
    strokeRounded(g, frame, 12, LINE);
    fillRounded(g, { x: 16, y: 16, width: 12, height: 12 }, 3, active ? ACCENT : '#b5b0a5');
    write(g, this.title, 40, TITLE_HEIGHT / 2, {
      bold: true,
      colour: active ? undefined : FAINT_INK,
    });
    for (const widget of this.widgets) widget.draw(g, widget === focus);
    g.restore();
  }
}
