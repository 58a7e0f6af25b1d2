// The computer's keyboard: which keys are down, and what a press means with them held.

export const KEY = {
  backspace: 8,
  tab: 9,
  enter: 13,
  shift: 16,
  control: 17,
  alt: 18,
  capsLock: 20,
  escape: 27,
  space: 32,
  pageUp: 33,
  pageDown: 34,
  end: 35,
  home: 36,
  left: 37,
  up: 38,
  right: 39,
  down: 40,
  delete: 46,
  a: 65,
  c: 67,
  v: 86,
  x: 88,
  system: 91,
} as const;

export interface KeyStroke {
  /** The virtual-key code; none for a character that was typed without a key. */
  code?: number;
  /** The character that the press gives, if it gives one. */
  text?: string;
  shift: boolean;
  control: boolean;
}

const PLAIN = ')!@#$%^&*(';
const PUNCTUATION: Record<number, string> = {
  186: ';:',
  187: '=+',
  188: ',<',
  189: '-_',
  190: '.>',
  191: '/?',
  192: '`~',
  219: '[{',
  220: '\\|',
  221: ']}',
  222: '\'"',
};

/** The character of a key on the computer's own keyboard, which has the US layout. */
function characterOf(code: number, shift: boolean, capsLock: boolean): string | undefined {
  if (code === KEY.space) return ' ';
  if (code >= 65 && code <= 90) {
    const letter = String.fromCharCode(code);
    return shift !== capsLock ? letter : letter.toLowerCase();
  }
  if (code >= 48 && code <= 57) return shift ? PLAIN[code - 48] : String.fromCharCode(code);
  if (code >= 96 && code <= 105) return String(code - 96);
  return PUNCTUATION[code]?.[shift ? 1 : 0];
}

export class Keyboard {
  readonly #held = new Set<number>();
  #capsLock = false;

  get held(): number[] {
    return [...this.#held];
  }

  press(code: number): KeyStroke {
    this.#held.add(code);
    if (code === KEY.capsLock) this.#capsLock = !this.#capsLock;
    const { shift, control } = this.#modifiers();
    const command = control || this.#held.has(KEY.alt) || this.#held.has(KEY.system);
    const text = command ? undefined : characterOf(code, shift, this.#capsLock);
    return { code, text, shift, control };
  }

  release(code: number): void {
    this.#held.delete(code);
  }

  type(text: string): KeyStroke {
    return { text, ...this.#modifiers() };
  }

  #modifiers(): { shift: boolean; control: boolean } {
    return { shift: this.#held.has(KEY.shift), control: this.#held.has(KEY.control) };
  }
}
