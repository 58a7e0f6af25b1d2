// What bare fingers do on a remote picture. They drive its pointer as on a trackpad, so a tap goes to
// where the pointer shows, and not to where the finger is.
import type { CDPSession, Page } from '@playwright/test';
import { expect } from './journey.ts';

type Place = { x: number; y: number };

/** So far goes a finger before the browser tells of it, and before it is a drag; that moves nothing. */
const START = 20;
/** A longer way would begin or end on the session's bars. */
const LONGEST = 240;
/** Apart enough to be two. */
const PAIR = 80;

/** Of the remote screen, in its own pixels. */
const COMPUTER = { width: 1920, height: 1080 };

export class Fingers {
  readonly #page: Page;
  readonly #screen: typeof COMPUTER;
  readonly #browser: Promise<CDPSession>;

  /** On a page that shows a remote screen of this size. */
  constructor(page: Page, screen = COMPUTER) {
    this.#page = page;
    this.#screen = screen;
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
    const at = (share: number) => {
      const height = y + (share - 0.5) * down;
      return [
        { x: x - PAIR / 2, y: height },
        { x: x + PAIR / 2, y: height },
      ];
    };
    await this.move(at(0), at(0.5), at(1));
  }

  /** Two fingers part over this pixel of the remote screen, and magnify it. */
  async spread(pixel: Place | undefined, times: number): Promise<void> {
    const { x, y } = await this.#placeOf(pixel);
    const apart = (distance: number) => [
      { x: x - distance / 2, y },
      { x: x + distance / 2, y },
    ];
    await this.move(apart(PAIR), apart((PAIR * (1 + times)) / 2), apart(PAIR * times));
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
