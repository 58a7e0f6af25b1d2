// What bare fingers do on a remote picture. They drive its pointer as on a trackpad, so a tap goes to
// where the pointer shows, and not to where the finger is.
import type { CDPSession, Page } from '@playwright/test';
import { Habits } from '../../lab/Habits.ts';
import { expect } from './journey.ts';

type Place = { x: number; y: number };

/** So far goes a finger before the browser tells of it, and before it is a drag; that moves nothing. */
const START = 20;
/** A longer way would begin or end on the session's bars. */
const LONGEST = 240;
/** Apart enough to be two. */
const PAIR = 80;
/** So many moves the browser hears of on the way of two. */
const STEPS = 8;
/** By so much two are then nearer or farther than they were meant to be: a millimetre, or none. */
const TREMOR = [0, -6, 3, 6, -3] as const;

/** Of the remote screen, in its own pixels. */
const COMPUTER = { width: 1920, height: 1080 };

export type Hand = {
  /** The remote screen that the page shows. */
  screen?: typeof COMPUTER;
  /** The lab's: its seed decides how two fingers tremble. One alone doesn't, so that it meets its pixel. */
  habits?: Habits;
};

export class Fingers {
  readonly #page: Page;
  readonly #screen: typeof COMPUTER;
  readonly #habits: Habits;
  readonly #browser: Promise<CDPSession>;
  #tremors = 0;

  constructor(page: Page, { screen = COMPUTER, habits = new Habits() }: Hand = {}) {
    this.#page = page;
    this.#screen = screen;
    this.#habits = habits;
    this.#browser = page.context().newCDPSession(page);
  }

  /** Puts the fingers down at the first places, takes them through the others, and lifts them. */
  async move(...steps: Place[][]): Promise<void> {
    const [start = [], first = [], ...moves] = steps;
    // Fingers that waited for a busy page's answer would make a long press.
    await Promise.all([this.#send('touchStart', start), this.#send('touchMove', first)]);
    for (const places of moves) await this.#send('touchMove', places);
    await this.#send('touchEnd', []);
  }

  /** Where the next tap will go, on the page. */
  async pointer(): Promise<Place> {
    const box = await this.#page.getByTestId('pointer').boundingBox();
    if (!box) throw new Error('The picture shows no pointer.');
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  }

  /** One finger goes so far. In "Cursor" this moves the pointer; in "Drag" it holds the button down. */
  async drag({ x, y }: Place): Promise<void> {
    const length = Math.hypot(x, y) || 1;
    const from = this.#middle();
    const start = { x: from.x - x / 2, y: from.y - y / 2 };
    const begun = { x: start.x + (x / length) * START, y: start.y + (y / length) * START };
    const way = [0.3, 0.7, 1].map((share) => [{ x: begun.x + x * share, y: begun.y + y * share }]);
    await this.move([start], [begun], ...way);
  }

  /** Takes the pointer to this pixel of the remote screen, in "Cursor". */
  async pointAt(pixel: Place | undefined): Promise<void> {
    const wayThere = async () => {
      const [from, to] = [await this.pointer(), await this.#placeOf(pixel)];
      return { x: to.x - from.x, y: to.y - from.y };
    };
    await expect(async () => {
      const way = await wayThere();
      const share = Math.min(1, LONGEST / Math.hypot(way.x, way.y));
      if (Math.hypot(way.x, way.y) > 1) await this.drag({ x: way.x * share, y: way.y * share });
      const rest = await wayThere();
      expect(Math.hypot(rest.x, rest.y)).toBeLessThanOrEqual(1);
    }).toPass({ intervals: [0] });
  }

  /** Taps where the pointer is. */
  async tap(): Promise<void> {
    const { x, y } = this.#middle();
    await this.#page.touchscreen.tap(x, y);
  }

  /** Takes the pointer to this pixel of the remote screen, and taps. */
  async tapAt(pixel: Place | undefined): Promise<void> {
    await this.pointAt(pixel);
    await this.tap();
  }

  /** Two fingers go so far down, or up; on a magnified picture they move it. */
  async scroll(down: number): Promise<void> {
    const { x, y } = this.#middle();
    await this.#movePair((share) => ({ x, y: y + (share - 0.5) * down, apart: PAIR }));
  }

  /** Two fingers part over this pixel of the remote screen, and magnify it. */
  async spread(pixel: Place | undefined, times: number): Promise<void> {
    const { x, y } = await this.#placeOf(pixel);
    await this.#movePair((share) => ({ x, y, apart: PAIR * (1 + (times - 1) * share) }));
  }

  /** Two fingers go their way as a hand does. */
  async #movePair(at: (share: number) => Place & { apart: number }): Promise<void> {
    const steps = Array.from({ length: STEPS + 1 }, (_, step) => {
      const { x, y, apart } = at(step / STEPS);
      this.#tremors += 1;
      const half = (apart + this.#habits.choose(`tremor ${this.#tremors}`, TREMOR)) / 2;
      return [
        { x: x - half, y },
        { x: x + half, y },
      ];
    });
    await this.move(...steps);
  }

  /** Where a pixel of the remote screen shows on the page. */
  async #placeOf(pixel: Place | undefined): Promise<Place> {
    const box = await this.#page.locator('video, canvas').first().boundingBox();
    if (!box || !pixel) throw new Error('The remote picture does not show it.');
    const { width, height } = this.#screen;
    const scale = Math.min(box.width / width, box.height / height);
    return {
      x: box.x + box.width / 2 + (pixel.x - width / 2) * scale,
      y: box.y + box.height / 2 + (pixel.y - height / 2) * scale,
    };
  }

  #middle(): Place {
    const { width, height } = this.#page.viewportSize() ?? { width: 0, height: 0 };
    return { x: width / 2, y: height / 2 };
  }

  async #send(type: 'touchStart' | 'touchMove' | 'touchEnd', places: Place[]): Promise<void> {
    const touchPoints = places.map((place, id) => ({ ...place, id }));
    await (await this.#browser).send('Input.dispatchTouchEvent', { type, touchPoints });
  }
}
