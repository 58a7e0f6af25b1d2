// The viewer's end of a remote shell on the "term" channel. Typed and printed bytes travel as Base64.
import { asNumber, asObject, asText, parseJson } from '#/common/json';
import type { SendText } from './serveChannel';

type TerminalRequest =
  { t: 'open' | 'rs'; cols: number; rows: number } | { t: 'in'; d: string } | { t: 'close' };

type TerminalEvents = {
  onData: (base64: string) => void;
  onExit: (code: number | null) => void;
  onError: (message: string) => void;
};

/** Well below what any computer takes at once, and whole groups of Base64. */
const PIECE_LENGTH = 32 * 1024;

export class TerminalViewerChannel {
  readonly #sendText: SendText;
  readonly #events: TerminalEvents;
  #disposed = false;

  constructor(send: SendText, events: TerminalEvents) {
    this.#sendText = send;
    this.#events = events;
  }

  open(cols: number, rows: number): void {
    this.#send({ t: 'open', cols: clampDim(cols), rows: clampDim(rows) });
  }

  write(base64: string): void {
    for (let at = 0; at < base64.length; at += PIECE_LENGTH) {
      this.#send({ t: 'in', d: base64.slice(at, at + PIECE_LENGTH) });
    }
  }

  resize(cols: number, rows: number): void {
    this.#send({ t: 'rs', cols: clampDim(cols), rows: clampDim(rows) });
  }

  close(): void {
    this.#send({ t: 'close' });
  }

  onString(text: string): void {
    const message = this.#disposed ? undefined : asObject(parseJson(text));
    switch (message?.t) {
      case 'data': {
        const output = asText(message.d);
        if (output !== undefined) this.#events.onData(output);
        break;
      }
      case 'exit':
        this.#events.onExit(asNumber(message.code) ?? null);
        break;
      case 'error':
        this.#events.onError(asText(message.msg) || 'Erreur du terminal.');
        break;
    }
  }

  /** Ends the shell as well, when its channel is still open. */
  dispose(): void {
    this.close();
    this.#disposed = true;
  }

  #send(request: TerminalRequest): void {
    if (!this.#disposed) this.#sendText(JSON.stringify(request));
  }
}

/** A size that a shell can have, whatever the screen measured. */
function clampDim(size: number): number {
  return Number.isFinite(size) ? Math.min(1000, Math.max(1, Math.floor(size))) : 80;
}
