// The locked computer's own screen: the time, the accounts, and a field for the password.
import type { Cover } from '../desktop/Desktop.ts';
import type { Display } from '../desktop/Display.ts';
import { KEY, type KeyStroke } from '../desktop/keyboard.ts';
import {
  type Area,
  fillRounded,
  holds,
  type Painter,
  strokeRounded,
  write,
} from '../desktop/paint.ts';

interface Account {
  username: string;
  display: string;
}

const LIGHT = '#f3f6f2';

export class SignInScreen implements Cover {
  readonly secure = 'input';
  readonly #accounts: readonly Account[];
  readonly #signIn: (username: string, password: string) => boolean;
  readonly #hint: string;
  #chosen: string;
  #password = '';
  #refused = false;

  constructor(
    accounts: readonly Account[],
    hint: string,
    signIn: (username: string, password: string) => boolean,
  ) {
    this.#hint = hint;
    this.#accounts = accounts;
    this.#signIn = signIn;
    this.#chosen = accounts[0]?.username ?? '';
  }

  paint(g: Painter, display: Display): void {
    const { width, height } = display;
    const middle = width / 2;
    const shade = g.createLinearGradient(0, 0, 0, height);
    shade.addColorStop(0, '#1d3540');
    shade.addColorStop(1, '#45676b');
    g.fillStyle = shade;
    g.fillRect(0, 0, width, height);
    const now = new Date();
    const time = now.toLocaleTimeString('en-GB', { hour: '2-digit', minute: '2-digit' });
    write(g, time, middle, height * 0.2, { align: 'center', size: 110, colour: LIGHT });
    if (!display.isPrimary) return;

    this.#accounts.forEach(({ username, display: name }, index) => {
      const area = this.#areaOf(index, display);
      fillRounded(g, area, 10, username === this.#chosen ? '#5d8587' : '#34535a');
      g.fillStyle = '#c9dcd6';
      g.beginPath();
      g.arc(area.x + 40, area.y + 32, 18, 0, 2 * Math.PI);
      g.fill();
      write(g, name || username, area.x + 76, area.y + 32, { size: 21, colour: LIGHT });
    });

    const field = { x: middle - 200, y: height * 0.72, width: 400, height: 56 };
    fillRounded(g, field, 8, 'rgba(255, 255, 255, 0.92)');
    strokeRounded(g, field, 8, '#2f7f79');
    const dots = '●'.repeat([...this.#password].length);
    write(g, dots || 'Password', field.x + 18, field.y + 28, {
      size: dots ? 16 : 18,
      colour: dots ? undefined : '#7d868c',
    });
    const words = this.#refused ? `That is not right. ${this.#hint}` : this.#hint;
    write(g, words, middle, field.y + 88, { align: 'center', colour: '#ffd9c7' });
  }

  press(x: number, y: number, display: Display): void {
    const chosen = this.#accounts.find((_, index) => holds(this.#areaOf(index, display), x, y));
    if (chosen) this.#chosen = chosen.username;
  }

  key({ code, text, control }: KeyStroke): void {
    if (text !== undefined) this.#password += text;
    else if (code === KEY.backspace) this.#password = control ? '' : this.#password.slice(0, -1);
    else if (code === KEY.enter) {
      this.#refused = !this.#signIn(this.#chosen, this.#password);
      this.#password = '';
    }
  }

  #areaOf(index: number, { width, height }: Display): Area {
    return { x: width / 2 - 200, y: height * 0.4 + index * 80, width: 400, height: 64 };
  }
}
