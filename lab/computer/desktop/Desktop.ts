// What the computer shows and how it answers to the pointer and the keyboard.
import { type AppWindow, TITLE_HEIGHT } from './AppWindow.ts';
import type { Display } from './Display.ts';
import { Keyboard, type KeyStroke } from './keyboard.ts';
import { PushButton } from './PushButton.ts';
import type { Painter } from './paint.ts';
import { drawPointer } from './pointer.ts';
import type { MouseButton, Widget } from './Widget.ts';

const DOUBLE_CLICK_MS = 500;
const DOUBLE_CLICK_REACH = 12;
/** After so long a rest, the person at the computer moves the mouse. */
const OWN_MOVE_MS = 6000;
/** Where they leave it, one after the other: never in the middle, and on nothing that takes a press. */
const OWN_PLACES = [
  { x: 1790, y: 330 },
  { x: 520, y: 860 },
  { x: 1030, y: 240 },
] as const;

/** What lies over the whole desktop and takes all input: a sign-in screen, a question. */
export interface Cover {
  /** It shows a program's question for an administrator, or may take a password. */
  readonly secure?: 'prompt' | 'input';
  paint(g: Painter, display: Display): void;
  press?(x: number, y: number, display: Display): void;
  key?(stroke: KeyStroke): void;
}

/** What is drawn over everything, covers included, and takes no input. */
type Overlay = (g: Painter, display: Display) => unknown;

interface Grip {
  window: AppWindow;
  widget?: Widget;
  /** Where the window was taken, when its title bar is being dragged. */
  hold?: { x: number; y: number };
}

export class Desktop {
  readonly displays: readonly Display[];
  readonly keyboard = new Keyboard();
  readonly overlays: Overlay[] = [];
  readonly #onChange: () => void;
  readonly #buttons = new Set<MouseButton>();
  #cover: Cover | null = null;
  #pointer: { display: Display; x: number; y: number };
  #active: AppWindow | null;
  #focus: Widget | null;
  #grip: Grip | null = null;
  #lastUse = Date.now();
  #ownMoves = 0;
  #lastPress = { time: 0, x: 0, y: 0, button: '' };

  constructor(displays: readonly [Display, ...Display[]], onChange: () => void) {
    this.displays = displays;
    this.#onChange = onChange;
    this.#pointer = { display: displays[0], ...OWN_PLACES[0] };
    this.#active = displays[0].windows.at(-1) ?? null;
    this.#focus = this.#active?.widgets.find(({ key }) => key) ?? null;
  }

  get pointer(): { displayId: number; x: number; y: number } {
    return { displayId: this.#pointer.display.id, x: this.#pointer.x, y: this.#pointer.y };
  }

  get heldButtons(): MouseButton[] {
    return [...this.#buttons];
  }

  get cover(): Cover | null {
    return this.#cover;
  }

  set cover(cover: Cover | null) {
    this.#cover = cover;
    this.#grip = null;
    this.#onChange();
  }

  /** Something that the desktop shows has changed by itself. */
  changed(): void {
    for (const { windows } of this.displays) for (const window of windows) window.changed();
    this.#onChange();
  }

  /** Puts a window on top of the main display. */
  open(window: AppWindow): void {
    const display = this.displays[0];
    display?.windows.push(window);
    if (display) this.#activate(window, display);
    this.#onChange();
  }

  close(window: AppWindow): void {
    for (const { windows } of this.displays) {
      if (windows.includes(window)) windows.splice(windows.indexOf(window), 1);
    }
    this.#onChange();
  }

  /** Writes something below a button's name. */
  noteOn(name: string, note: string): void {
    for (const window of this.displays.flatMap(({ windows }) => windows)) {
      for (const widget of window.widgets) {
        if (widget.name === name && widget instanceof PushButton) widget.note = note;
      }
      window.changed();
    }
  }

  /** The person at the computer has a hand on the mouse, too. */
  stir(): void {
    if (this.#buttons.size > 0 || Date.now() - this.#lastUse < OWN_MOVE_MS) return;
    this.#ownMoves += 1;
    const { x, y } = OWN_PLACES[this.#ownMoves % OWN_PLACES.length] ?? OWN_PLACES[0];
    this.movePointer(this.displays[0] ?? this.#pointer.display, x, y);
  }

  movePointer(display: Display, x: number, y: number): void {
    this.#lastUse = Date.now();
    this.#pointer = { display, x, y };
    const { window, widget, hold } = this.#grip ?? {};
    if (window && hold) {
      window.x = x - hold.x;
      window.y = Math.max(0, y - hold.y);
    } else if (window && widget?.drag) {
      widget.drag(x - window.x, y - window.y);
      window.changed();
    }
    this.#onChange();
  }

  pressButton(button: MouseButton): void {
    this.#lastUse = Date.now();
    this.#buttons.add(button);
    const { display, x, y } = this.#pointer;
    if (this.#cover) {
      if (button === 'Left') this.#cover.press?.(x, y, display);
    } else if (display.isOnBar(y)) {
      this.#pressBar(display, x, y);
    } else {
      this.#pressWindow(button, display.windowAt(x, y));
    }
    this.#onChange();
  }

  releaseButton(button: MouseButton): void {
    this.#buttons.delete(button);
    this.#grip?.widget?.release?.();
    this.#grip?.window.changed();
    this.#grip = null;
    this.#onChange();
  }

  turnWheel(steps: number): void {
    this.#lastUse = Date.now();
    const { display, x, y } = this.#pointer;
    const window = this.#cover ? undefined : display.windowAt(x, y);
    window?.widgetAt(x, y)?.wheel?.(steps);
    window?.changed();
    this.#onChange();
  }

  pressKey(code: number): void {
    this.#strike(this.keyboard.press(code));
  }

  typeText(text: string): void {
    this.#strike(this.keyboard.type(text));
  }

  releaseKey(code: number): void {
    this.keyboard.release(code);
  }

  paint(g: Painter, display: Display): void {
    display.paint(g, this.#active, this.#focus);
    this.#cover?.paint(g, display);
    for (const overlay of this.overlays) overlay(g, display);
    if (display === this.#pointer.display) drawPointer(g, this.#pointer.x, this.#pointer.y);
  }

  #strike(stroke: KeyStroke): void {
    if (this.#cover) this.#cover.key?.(stroke);
    else this.#focus?.key?.(stroke);
    this.#active?.changed();
    this.#onChange();
  }

  #pressBar(display: Display, x: number, y: number): void {
    const window = display.markAt(x, y);
    if (!window) return;
    window.hidden = window === this.#active && !window.hidden;
    this.#activate(window.hidden ? undefined : window, display);
  }

  #pressWindow(button: MouseButton, window: AppWindow | undefined): void {
    const { display, x, y } = this.#pointer;
    this.#activate(window, display);
    if (!window) return;
    const widget = window.widgetAt(x, y);
    const count = this.#countPress(button, x, y);
    const place = { x: x - window.x, y: y - window.y };
    if (widget) {
      if (widget.key) this.#focus = widget;
      widget.press?.({ ...place, button, count, shift: this.keyboard.held.includes(16) });
      this.#grip = { window, widget };
    } else if (button === 'Left' && place.y < TITLE_HEIGHT) {
      this.#grip = { window, hold: place };
    }
    window.changed();
  }

  #activate(window: AppWindow | undefined, { windows }: Display): void {
    this.#active?.changed();
    if (window === this.#active) return;
    this.#active = window ?? null;
    this.#focus = window?.widgets.find(({ key }) => key) ?? null;
    if (window) windows.push(...windows.splice(windows.indexOf(window), 1));
  }

  #countPress(button: MouseButton, x: number, y: number): number {
    const { time, x: lastX, y: lastY, button: lastButton } = this.#lastPress;
    const again =
      button === lastButton &&
      Date.now() - time < DOUBLE_CLICK_MS &&
      Math.hypot(x - lastX, y - lastY) < DOUBLE_CLICK_REACH;
    this.#lastPress = { time: again ? 0 : Date.now(), x, y, button };
    return again ? 2 : 1;
  }
}
