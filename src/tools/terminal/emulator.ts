// The emulator that turns a shell's output into a screen. It draws nothing, and loads at first use.
/// <reference path="./xterm.d.ts" />
import type { Terminal } from '@xterm/headless';

export type Grid = { cols: number; rows: number };

export const FONT_SIZE = 12;
export const LINE_HEIGHT = 16;
const LETTER_WIDTH = FONT_SIZE * 0.6;
const SIDES = 24;
const SHOWN_LINES = 300;

export function gridFor(window: { width: number; height: number }): Grid {
  return {
    cols: Math.max(20, Math.floor((window.width - SIDES) / LETTER_WIDTH)),
    rows: Math.max(6, Math.floor((window.height * 0.5) / LINE_HEIGHT)),
  };
}

export async function loadTerminalCtor(): Promise<typeof Terminal | null> {
  try {
    // Without a title here it takes itself to be in a browser, and reads what Android doesn't have.
    process.title ??= 'app';
    return (await import('@xterm/headless/lib-headless/xterm-headless.js')).Terminal;
  } catch (error) {
    console.warn('[Terminal] The emulator could not be loaded:', error);
    return null;
  }
}

/** The last lines of its screen and of what has scrolled away, without the empty ones at the end. */
export function shownText(emulator: Terminal): string {
  const buffer = emulator.buffer.active;
  const lines: string[] = [];
  for (let at = Math.max(0, buffer.length - SHOWN_LINES); at < buffer.length; at += 1) {
    lines.push(buffer.getLine(at)?.translateToString(true) ?? '');
  }
  while (lines.length > 1 && lines.at(-1) === '') lines.pop();
  return lines.join('\n');
}
