// What the drawn phone holds and how it answers a finger: a list of notes, and a field for the next. Around
// them lies what every Android has: edges that are the system's, and its buttons at the bottom.
import { soundNote } from '../../sound/browserAudio';
import { UPRIGHT_SIZE } from '../browserScreen';

type Point = { x: number; y: number };
type Note = { text: string; isDone: boolean };

export const HEADER_HEIGHT = 132;
export const ROW_HEIGHT = 84;
export const BUTTONS_HEIGHT = 48;
export const BUTTONS = ['back', 'home', 'recents'] as const;
/** A finger that comes down here pulls the notifications out. */
const STATUS_BAR_HEIGHT = 36;
const TOUCH_MS = { tap: 50, longPress: 600 };
const LOUDEST = 10;

const FIRST_NOTES = [
  'Water the plants',
  'Call the dentist',
  'Bread, milk, apples',
  'Renew the library books',
  'Back up the photos',
  'Book the train to Lyon',
  'Pay the electricity bill',
  'Charge the bike lights',
  'Birthday card for Nadia',
  'Return the drill',
  'Descale the kettle',
  'Print the tickets',
  'Order printer ink',
  'Take out the recycling',
  'Learn the new chords',
  'Fix the garden gate',
];

export class PhoneModel {
  size = UPRIGHT_SIZE;
  readonly notes: Note[] = FIRST_NOTES.map((text) => ({ text, isDone: false }));
  draft = '';
  /** How far the list has been pushed up, in pixels. */
  scrolled = 0;
  /** Where the last finger came down. */
  mark: (Point & { isLong: boolean; at: number }) | null = null;
  /** The last key of the phone itself, named for a moment. */
  toast: { text: string; at: number } | null = null;
  volume = LOUDEST / 2;
  watermark: string | null = null;
  /** What fills the screen, or covers it. */
  shows: 'notes' | 'home' | 'notifications' = 'notes';
  #endGesture = () => {};

  touch(point: Point, how: 'tap' | 'longPress'): void {
    this.mark = { ...point, isLong: how === 'longPress', at: performance.now() };
    soundNote(880, this.volume / LOUDEST);
    this.#perform(TOUCH_MS[how], (share) => {
      if (share === 1) this.#press(point, how);
    });
  }

  swipe(from: Point, to: Point, milliseconds: number): void {
    this.#perform(milliseconds, (share) => {
      const up = (from.y - to.y) * share;
      if (from.y < STATUS_BAR_HEIGHT && up < 0) this.shows = 'notifications';
      else if (from.y >= this.#buttonsTop && up > 0) this.shows = 'home';
      else if (this.shows === 'notes') this.scrollBy(up);
      else if (this.shows === 'notifications' && up > 0) this.shows = 'notes';
    });
  }

  get #buttonsTop(): number {
    return this.size.height - BUTTONS_HEIGHT;
  }

  /** Android has one finger for all gestures: the next one cancels what still runs, and only its first
   * `share` was done. */
  #perform(milliseconds: number, act: (share: number) => void): void {
    this.#endGesture();
    const since = performance.now();
    const end = (share: number) => {
      clearTimeout(timer);
      this.#endGesture = () => {};
      act(share);
    };
    const timer = setTimeout(() => end(1), milliseconds);
    this.#endGesture = () => end(Math.min((performance.now() - since) / milliseconds, 0.99));
  }

  /** A tap ticks a note off, a long press removes it. */
  #press(point: Point, how: 'tap' | 'longPress'): void {
    if (point.y >= this.#buttonsTop) {
      const button = BUTTONS[Math.floor((BUTTONS.length * point.x) / this.size.width)];
      if (button) this.press(button);
      return;
    }
    if (this.shows !== 'notes') {
      this.shows = 'notes';
      return;
    }
    if (point.y < HEADER_HEIGHT) return;
    const index = Math.floor((point.y - HEADER_HEIGHT + this.scrolled) / ROW_HEIGHT);
    const note = this.notes[index];
    if (!note) return;
    if (how === 'tap') note.isDone = !note.isDone;
    else this.notes.splice(index, 1);
    this.scrollBy(0);
  }

  scrollBy(pixels: number): void {
    const room = this.#buttonsTop - HEADER_HEIGHT;
    const farthest = Math.max(0, this.notes.length * ROW_HEIGHT - room);
    this.scrolled = Math.min(farthest, Math.max(0, this.scrolled + pixels));
  }

  type(text: string): void {
    this.draft += text;
  }

  deleteBackward(): void {
    this.draft = [...this.draft].slice(0, -1).join('');
  }

  enter(): void {
    if (this.draft.trim() !== '') this.notes.unshift({ text: this.draft, isDone: false });
    this.draft = '';
    this.scrolled = 0;
  }

  press(key: string): void {
    if (key === 'home') this.shows = 'home';
    if (key === 'back' && this.shows === 'notifications') this.shows = 'notes';
    this.toast = { text: key, at: performance.now() };
  }

  turnVolume(steps: number): void {
    this.volume = Math.min(LOUDEST, Math.max(0, this.volume + steps));
    this.press(`volume ${this.volume}`);
    soundNote(660, this.volume / LOUDEST);
  }

  /** Lays the phone on its side, or stands it up again. */
  turn(): void {
    this.size = { width: this.size.height, height: this.size.width };
    this.mark = null;
    this.scrollBy(0);
  }
}
