// A part of a window that shows something and may answer to the pointer and the keyboard.
import type { KeyStroke } from './keyboard.ts';
import type { Area, Painter } from './paint.ts';

export type MouseButton = 'Left' | 'Right' | 'Middle';

export interface Press {
  /** Places are measured in the window, as the widget's own area is. */
  x: number;
  y: number;
  button: MouseButton;
  /** 2 for the second press of a double click. */
  count: number;
  shift: boolean;
}

export interface Widget {
  /** What a test calls it. */
  readonly name: string;
  readonly area: Area;
  draw(g: Painter, focused: boolean): void;
  press?(press: Press): void;
  drag?(x: number, y: number): void;
  release?(): void;
  /** Positive steps turn the wheel away from the user, which moves the content down. */
  wheel?(steps: number): void;
  /** Present when the widget can have the keyboard. */
  key?(stroke: KeyStroke): void;
}
