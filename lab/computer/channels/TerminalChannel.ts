// Serves the "term" channel: takes typed bytes, shows what is typed, and runs each finished line.
import { asNumber, asObject, asText, parseJson } from '../../../src/common/json.ts';
import { type Outcome, Shell, type ShellWorld } from '../inside/Shell.ts';

type Send = (message: { t: string } & Record<string, unknown>) => void;

/** Long output leaves in pieces of this many bytes, wherever a character ends. */
const PIECE = 4096;
/** Where the cursor stands: the console asks before it says anything, and waits until it is told. */
const WHERE = '\x1b[6n';
const THERE = /\p{Cc}\[\d+;\d+R/u;
const CLEAR = '\x1b[2J\x1b[3J\x1b[H';
/** A key that moves the caret arrives as a sequence, everything else as one character. */
const KEYS = /\p{Cc}\[[A-D]|[\s\S]/gu;

export class TerminalChannel {
  readonly #send: Send;
  readonly #world: ShellWorld;
  #shell: Shell | null = null;
  /** Bytes may end in the middle of a character. */
  #decoder = new TextDecoder();
  /** What was typed while it waits to hear where the cursor stands; null once it has. */
  #early: string | null = null;
  #line = '';
  #place = 0;
  #history: string[] = [];
  #recalled = 0;
  #busy: NodeJS.Timeout | undefined;

  constructor(send: Send, world: ShellWorld) {
    this.#send = send;
    this.#world = world;
  }

  receive(message: string): void {
    const fields = asObject(parseJson(message));
    switch (fields?.t) {
      case 'open':
        this.close();
        this.#shell = new Shell(this.#world);
        this.#resize(fields);
        this.#history = [];
        this.#early = '';
        this.#write(WHERE);
        break;
      case 'rs':
        this.#resize(fields);
        break;
      case 'in': {
        const bytes = Buffer.from(asText(fields.d) ?? '', 'base64');
        this.#type(this.#decoder.decode(bytes, { stream: true }));
        break;
      }
      case 'close':
        this.close();
        break;
    }
  }

  close(): void {
    clearInterval(this.#busy);
    this.#busy = undefined;
    this.#shell = null;
    this.#decoder = new TextDecoder();
  }

  #resize(fields: Record<string, unknown>): void {
    const columns = asNumber(fields.cols);
    const rows = asNumber(fields.rows);
    if (this.#shell && columns && rows) this.#shell.size = { columns, rows };
  }

  #type(typed: string): void {
    if (this.#early === null) this.#obey(typed);
    else this.#early += typed;
    if (!this.#early || !THERE.test(this.#early)) return;
    const early = this.#early.replace(THERE, '');
    this.#early = null;
    this.#write('Command line of the lab computer.\r\nType help for what it knows.\r\n\r\n');
    this.#prompt();
    this.#obey(early);
  }

  #obey(typed: string): void {
    for (const [key] of typed.matchAll(KEYS)) {
      if (!this.#shell) return;
      if (this.#busy) {
        if (key === '\x03') this.#finish('^C\r\n');
      } else this.#press(key, this.#shell);
    }
  }

  #press(key: string, shell: Shell): void {
    switch (key) {
      case '\r':
        this.#write('\r\n');
        this.#run(shell);
        break;
      case '\x7f':
      case '\b':
        if (this.#place > 0) this.#replace(this.#place - 1, this.#place, '');
        break;
      case '\x03':
        this.#write('^C\r\n');
        this.#prompt();
        break;
      case '\x0c':
        this.#write(`${CLEAR}${shell.prompt}${this.#line}`);
        break;
      case '\x1b[A':
      case '\x1b[B':
        this.#recall(key === '\x1b[A' ? -1 : 1);
        break;
      case '\x1b[C':
        if (this.#place < this.#line.length) this.#move(1);
        break;
      case '\x1b[D':
        if (this.#place > 0) this.#move(-1);
        break;
      default:
        if (key >= ' ') this.#replace(this.#place, this.#place, key);
    }
  }

  #move(by: 1 | -1): void {
    this.#place += by;
    this.#write(by > 0 ? '\x1b[C' : '\x1b[D');
  }

  /** Puts other text into the line and shows the line's end anew. */
  #replace(start: number, end: number, inserted: string): void {
    const back = this.#place - start;
    const rest = this.#line.slice(end);
    this.#line = this.#line.slice(0, start) + inserted + rest;
    this.#place = start + inserted.length;
    const wipe = start < end || rest ? `${rest}\x1b[K` : '';
    const home = rest ? `\x1b[${rest.length}D` : '';
    this.#write(`${back ? `\x1b[${back}D` : ''}${inserted}${wipe}${home}`);
  }

  #recall(by: number): void {
    const index = Math.min(this.#history.length, Math.max(0, this.#recalled + by));
    this.#recalled = index;
    if (this.#place < this.#line.length) {
      this.#write(`\x1b[${this.#line.length - this.#place}C`);
      this.#place = this.#line.length;
    }
    this.#replace(0, this.#line.length, this.#history[index] ?? '');
  }

  #run(shell: Shell): void {
    const line = this.#line;
    if (line.trim()) this.#history.push(line);
    const outcome: Outcome = shell.run(line);
    switch (outcome.kind) {
      case 'text':
        if (outcome.text) this.#write(`${outcome.text.replaceAll('\n', '\r\n')}\r\n\r\n`);
        this.#prompt();
        break;
      case 'clear':
        this.#write(CLEAR);
        this.#prompt();
        break;
      case 'exit':
        this.close();
        this.#send({ t: 'exit', code: outcome.code });
        break;
      case 'lines': {
        const lines = [...outcome.lines];
        this.#busy = setInterval(() => {
          const next = lines.shift();
          if (next === undefined) this.#finish('');
          else this.#write(`${next}\r\n`);
        }, outcome.everyMs);
      }
    }
  }

  #finish(last: string): void {
    clearInterval(this.#busy);
    this.#busy = undefined;
    this.#write(last);
    this.#prompt();
  }

  #prompt(): void {
    this.#line = '';
    this.#place = 0;
    this.#recalled = this.#history.length;
    this.#write(this.#shell?.prompt ?? '');
  }

  #write(output: string): void {
    const bytes = Buffer.from(output);
    for (let at = 0; at < bytes.length; at += PIECE) {
      this.#send({ t: 'data', d: bytes.subarray(at, at + PIECE).toString('base64') });
    }
  }
}
