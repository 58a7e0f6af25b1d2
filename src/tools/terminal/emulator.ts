// The emulator that turns a shell's output into a screen. It draws nothing, and loads at first use.
/// <reference path="./xterm.d.ts" />
import type { Terminal } from '@xterm/headless';

export type Grid = { cols: number; rows: number };

export const FONT_SIZE = 12;
export const LINE_HEIGHT = 16;
const LETTER_WIDTH = FONT_SIZE * 0.6;
const SIDES = 24;
const SHOWN_LINES = 300;
const SCROLLBACK = 500;
/** The emulator takes a rest only between two writes, however long one is. */
const WRITE_BYTES = 4096;
/** The sequences that repeat a letter or a tab, one by one, as often as they say. */
const REPEATING = ['b', 'I', 'Z'];
/** No screen has more columns. */
const MOST_REPEATS = 1000;
/** Those that insert, delete and scroll lines, which is far dearer. A screen has no more than its rows. */
const MOVING_LINES = ['L', 'M', 'S', 'T'];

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

export function makeEmulator(Emulator: typeof Terminal, grid: Grid): Terminal {
  const emulator = new Emulator({ ...grid, scrollback: SCROLLBACK, allowProposedApi: true });
  // A dozen bytes in a file that is shown could otherwise keep the app busy for hours.
  for (const final of REPEATING) {
    emulator.parser.registerCsiHandler({ final }, ([count]) => Number(count) > MOST_REPEATS);
  }
  for (const final of MOVING_LINES) {
    emulator.parser.registerCsiHandler({ final }, ([count]) => Number(count) > emulator.rows);
  }
  return emulator;
}

/** Throws while too much waits already. */
export function writeInPieces(emulator: Terminal, bytes: Uint8Array, onRead: () => void): void {
  let at = 0;
  for (; at + WRITE_BYTES < bytes.length; at += WRITE_BYTES) {
    emulator.write(bytes.subarray(at, at + WRITE_BYTES));
  }
  emulator.write(bytes.subarray(at), onRead);
}

/** The last lines of its screen and of what has scrolled away, without the empty ones at the end. */
export function shownText(emulator: Terminal): string {
  const buffer = emulator.buffer.active;
  const lines: string[] = [];
  for (let at = Math.max(0, buffer.length - SHOWN_LINES); at < buffer.length; at += 1) {
    lines.push(buffer.getLine(at)?.translateToString(true).trimEnd() ?? '');
  }
  while (lines.length > 1 && lines.at(-1) === '') lines.pop();
  return lines.join('\n');
}
