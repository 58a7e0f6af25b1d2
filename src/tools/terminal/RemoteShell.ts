// One shell on the remote computer at a time, and the screen that its output makes.
import type { Terminal } from '@xterm/headless';
import { base64ToBytes, bytesToBase64 } from '#/common/base64';
import { Epoch } from '#/common/Epoch';
import { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { type Grid, loadTerminalCtor, makeEmulator, shownText, writeInPieces } from './emulator';

type TerminalStatus = 'live' | 'exited' | 'error';

/** `detail` is the exit code, or the host's words for what went wrong. */
type Standing = { status: TerminalStatus; detail: string };

/** `waiting` counts the pieces of output that the emulator has yet to read. */
type Opening = {
  client: BorrowedClient;
  emulator: Terminal;
  stops: (() => void)[];
  waiting: number;
};

const LIVE: Standing = { status: 'live', detail: '' };
/** The least time from one drawing to the next. */
const RENDER_MS = 50;
/** While more output waits, a drawing is out of date at once and only holds the rest up. */
const FLOOD_RENDER_MS = 250;
/** Drawing the first piece of a burst would make all the others wait for the next drawing. */
const LULL_MS = 4;
const ENTER = '\r';
/** Leaves a full-screen program's screen and its modes, and begins a line of its own at the end. */
const AFTER_A_LOST_SHELL = '\x1b[?1047l\x1b[!p\r\n';

const utf8Bytes = (text: string) => new TextEncoder().encode(text);

export class RemoteShell {
  readonly screen = new Store('');
  readonly standing = new Store(LIVE);
  readonly #openings = new Epoch();
  readonly #render = new Timer();
  #grid: Grid;
  #open: Opening | null = null;
  #renderedAt = Number.NEGATIVE_INFINITY;
  /** When the next drawing comes, and how far more output may put it off. */
  #due: { at: number; latest: number } | null = null;

  constructor(grid: Grid) {
    this.#grid = grid;
  }

  /** A new shell on an empty screen, in the place of the one before. */
  async open(client: BorrowedClient, { saysSizeAgain = false } = {}): Promise<void> {
    this.close();
    const isWanted = this.#openings.watch();
    this.screen.set('');
    this.standing.set(LIVE);
    const Emulator = await loadTerminalCtor();
    if (!isWanted()) return;
    if (!Emulator) return this.standing.set({ status: 'error', detail: '' });

    const emulator = makeEmulator(Emulator, this.#grid);
    const stops = [
      client.onTerminalData.listen((base64) => this.#print(() => base64ToBytes(base64))),
      client.onTerminalExit.listen((code) =>
        this.standing.set({ status: 'exited', detail: String(code ?? '') }),
      ),
      client.onTerminalError.listen((detail) => this.standing.set({ status: 'error', detail })),
      // A shell lives as long as its channel, and what was sent before a channel opened is lost.
      client.onToolChannelOpen.listen((channel) => {
        if (channel !== 'term' || this.standing.get().status !== 'live') return;
        if (this.screen.get() !== '') this.#print(() => utf8Bytes(AFTER_A_LOST_SHELL));
        client.openTerminal(this.#grid.cols, this.#grid.rows);
      }),
    ];
    // A console may ask where the cursor stands, and waits until it hears.
    emulator.onData((answer) => this.type(answer));
    this.#open = { client, emulator, stops, waiting: 0 };
    client.openTerminal(this.#grid.cols, this.#grid.rows);
    if (saysSizeAgain) client.resizeTerminal(this.#grid.cols, this.#grid.rows);
  }

  close(): void {
    this.#openings.end();
    this.#render.stop();
    this.#due = null;
    if (!this.#open) return;
    const { client, emulator, stops } = this.#open;
    this.#open = null;
    client.closeTerminal();
    for (const stop of stops) stop();
    emulator.dispose();
  }

  resize({ cols, rows }: Grid): void {
    this.#grid = { cols, rows };
    this.#open?.emulator.resize(cols, rows);
    this.#open?.client.resizeTerminal(cols, rows);
    this.#renderSoon();
  }

  type(keys: string): void {
    this.#open?.client.writeTerminal(bytesToBase64(utf8Bytes(keys)));
  }

  /** Nothing shows until the shell itself repeats it. */
  enter(line: string): void {
    if (line !== '') this.type(line.replace(/\r?\n/g, ENTER));
    this.type(ENTER);
  }

  #print(output: () => Uint8Array): void {
    const open = this.#open;
    if (!open) return;
    try {
      writeInPieces(open.emulator, output(), () => {
        open.waiting -= 1;
        this.#renderSoon();
      });
      open.waiting += 1;
      this.#renderSoon();
    } catch {
      // Output that can't be read, or of which too much waits already, is dropped.
    }
  }

  #renderSoon(): void {
    if (!this.#open) return;
    const { emulator, waiting } = this.#open;
    const now = performance.now();
    const latest = this.#due?.latest ?? now + FLOOD_RENDER_MS;
    const atRest = Math.max(now + LULL_MS, this.#renderedAt + RENDER_MS);
    const at = waiting > 0 ? latest : Math.min(atRest, latest);
    if (at === this.#due?.at) return;
    this.#due = { at, latest };
    this.#render.start(Math.max(0, at - now), () => {
      this.#due = null;
      this.#renderedAt = performance.now();
      this.screen.set(shownText(emulator));
    });
  }
}
