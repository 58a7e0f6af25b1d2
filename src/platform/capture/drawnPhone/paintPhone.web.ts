// Draws the drawn phone. Its few words are a picture of somebody's phone, not texts of this app.
import { BUTTONS, BUTTONS_HEIGHT, HEADER_HEIGHT, type PhoneModel, ROW_HEIGHT } from './PhoneModel';

type Pen = CanvasRenderingContext2D;

const PAPER = '#f6f7fb';
const INK = '#1c2333';
const FAINT = '#8b93a7';
const LINE = '#dfe3ee';
const BRAND = '#3d5afe';
const WALLPAPER = '#27506b';
const MARK = '#ff6d00';
const MARGIN = 28;
/** The field lies in the header: at the bottom a viewer's own tool bar would hide it. */
const FIELD_TOP = 54;
/**
 * The field ends at 54 + 62 = 116, inside the header's 132, so the header's blue still frames it.
 */
const FIELD_HEIGHT = 62;
const RIPPLE_MS = 400;
const TOAST_MS = 1500;

/**
 * What is painted later covers what came before, so the order matters: the header hides rows that
 * have scrolled under it, and the buttons hide those at the bottom. `now` must come from the same
 * clock as the times in the mark and the toast, performance.now().
 */
export function paintPhone(pen: Pen, phone: PhoneModel, now: number): void {
  pen.textBaseline = 'middle';
  if (phone.shows === 'home') {
    paintHome(pen, phone);
  } else {
    // The canvas keeps its last frame, so each one starts by covering the whole of it.
    box(pen, PAPER, 0, 0, phone.size.width, phone.size.height);
    paintNotes(pen, phone);
    paintHeader(pen, phone);
    paintField(pen, phone, now);
  }
  if (phone.shows === 'notifications') paintNotifications(pen, phone);
  paintButtons(pen, phone);
  paintMark(pen, phone, now);
  paintToast(pen, phone, now);
  paintWatermark(pen, phone);
}

function paintHome(pen: Pen, { size }: PhoneModel): void {
  const middle = size.width / 2;
  box(pen, WALLPAPER, 0, 0, size.width, size.height);
  write(pen, clock(), middle, size.height / 4, '300 72px', 'white', 'center');
  box(pen, BRAND, middle - 38, size.height / 2, 76, 76, 20);
  write(pen, '✓', middle, size.height / 2 + 40, '700 44px', 'white', 'center');
  write(pen, 'Notes', middle, size.height / 2 + 98, '20px', 'white', 'center');
}

/**
 * The notes were painted just before and shine through the dark layer.
 */
function paintNotifications(pen: Pen, { size }: PhoneModel): void {
  box(pen, 'rgba(12, 16, 28, 0.6)', 0, 0, size.width, size.height);
  box(pen, INK, 12, 12, size.width - 24, 210, 24);
  write(pen, 'Notifications', MARGIN + 8, 50, '700 22px', 'white');
  write(pen, 'Battery is charged', MARGIN + 8, 106, '22px', LINE);
  write(pen, 'Two new photos', MARGIN + 8, 160, '22px', LINE);
}

/** Back, Home and the list of apps, in the system's own bar. */
function paintButtons(pen: Pen, { size }: PhoneModel): void {
  const top = size.height - BUTTONS_HEIGHT;
  box(pen, 'black', 0, top, size.width, BUTTONS_HEIGHT);
  BUTTONS.forEach((button, index) => {
    // The middle of each equal share of the width: 80, 240 and 400 on a width of 480. PhoneModel
    // splits the bar into the same shares when a finger comes down.
    const x = ((index + 0.5) * size.width) / BUTTONS.length;
    const sign = { back: '◀', home: '●', recents: '■' }[button];
    write(pen, sign, x, top + BUTTONS_HEIGHT / 2 + 1, '20px', 'white', 'center');
  });
}

const clock = () => new Date().toTimeString().slice(0, 8);

function paintHeader(pen: Pen, { size, notes }: PhoneModel): void {
  const left = notes.filter(({ isDone }) => !isDone).length;
  box(pen, BRAND, 0, 0, size.width, HEADER_HEIGHT);
  write(pen, clock(), MARGIN, 26, '500 20px', 'white');
  box(pen, 'white', size.width - MARGIN - 34, 18, 34, 16, 4);
  write(pen, `${left} to do`, size.width / 2, 27, '700 22px', 'white', 'center');
}

function paintNotes(pen: Pen, { size, notes, scrolled }: PhoneModel): void {
  notes.forEach(({ text, isDone }, index) => {
    // PhoneModel finds the touched row by the reverse of this sum, so both must change together.
    // Scrolled by 100, row 0 has its top at 32 and is skipped; row 1 has it at 116 and loses its
    // upper 16 pixels to the header.
    const top = HEADER_HEIGHT + index * ROW_HEIGHT - scrolled;
    if (top < HEADER_HEIGHT - ROW_HEIGHT || top > size.height) return;
    const middle = top + ROW_HEIGHT / 2;
    box(pen, isDone ? BRAND : FAINT, MARGIN, middle - 15, 30, 30, 8);
    // An open note gets a smaller square of paper on the grey one, which leaves a rim of 3 pixels.
    if (isDone) write(pen, '✓', MARGIN + 15, middle + 1, '700 22px', 'white', 'center');
    else box(pen, PAPER, MARGIN + 3, middle - 12, 24, 24, 5);
    write(pen, text, MARGIN + 52, middle + 1, '26px', isDone ? FAINT : INK);
    box(pen, LINE, MARGIN + 52, top + ROW_HEIGHT - 1, size.width, 1);
  });
}

function paintField(pen: Pen, { size, draft }: PhoneModel, now: number): void {
  const middle = FIELD_TOP + FIELD_HEIGHT / 2;
  box(pen, 'white', 16, FIELD_TOP, size.width - 32, FIELD_HEIGHT, FIELD_HEIGHT / 2);
  // Measuring goes by the pen's current font. It must be the one that the draft is written in, or
  // the caret leaves the end of the text.
  pen.font = '26px sans-serif';
  const { width } = pen.measureText(draft);
  // The end of a long text stays in sight.
  const start = Math.min(MARGIN + 14, size.width - MARGIN - 14 - width);
  // A clip can only be lifted by restoring; left in place, it would cut off all that is painted
  // after the field. On a width of 480, a draft of 500 pixels starts at -62 and ends at 438, and
  // the clip hides its beginning.
  pen.save();
  pen.beginPath();
  pen.rect(MARGIN, FIELD_TOP, size.width - 2 * MARGIN, FIELD_HEIGHT);
  pen.clip();
  write(pen, draft || ' New note', start, middle + 1, '26px', draft ? INK : FAINT);
  pen.restore();
  // The caret shows for the first 600 ms of each second. An empty draft measures 0, which puts it
  // before the hint.
  if (now % 1000 < 600) box(pen, BRAND, start + width + 1, middle - 16, 2, 32);
}

/**
 * The ripple grows and fades for 400 ms: after 100 ms its radius is 32.5 and its opacity 0.3. The
 * inner disc stays until the model drops or replaces the mark.
 */
function paintMark(pen: Pen, { mark }: PhoneModel, now: number): void {
  if (!mark) return;
  const disc = (radius: number, opacity: number) => {
    pen.globalAlpha = opacity;
    box(pen, MARK, mark.x - radius, mark.y - radius, 2 * radius, 2 * radius, radius);
    pen.globalAlpha = 1;
  };
  const spread = (now - mark.at) / RIPPLE_MS;
  if (spread < 1) disc(20 + 50 * spread, 0.4 * (1 - spread));
  disc(mark.isLong ? 28 : 18, 0.9);
}

function paintToast(pen: Pen, { size, toast }: PhoneModel, now: number): void {
  // The model never clears a toast; its age alone ends it here.
  if (!toast || now - toast.at > TOAST_MS) return;
  const middle = size.height / 2;
  box(pen, INK, size.width / 2 - 110, middle - 28, 220, 56, 28);
  write(pen, toast.text, size.width / 2, middle + 1, '24px', 'white', 'center');
}

function paintWatermark(pen: Pen, { size, watermark }: PhoneModel): void {
  if (!watermark) return;
  for (let y = HEADER_HEIGHT + 100; y < size.height; y += 240) {
    // Without saving and restoring, each turn and shift would add to the last one.
    pen.save();
    pen.translate(size.width / 2, y);
    pen.rotate(-0.35);
    write(pen, watermark, 0, 0, '700 28px', 'rgba(28, 35, 51, 0.22)', 'center');
    pen.restore();
  }
}

/**
 * Without a new path, filling would paint all earlier boxes again in this color.
 */
function box(pen: Pen, color: string, x: number, y: number, w: number, h: number, round = 0): void {
  pen.fillStyle = color;
  pen.beginPath();
  pen.roundRect(x, y, w, h, round);
  pen.fill();
}

/**
 * `y` is the middle of the line, because paintPhone sets the baseline so; `font` is weight and
 * size without a family.
 */
function write(
  pen: Pen,
  text: string,
  x: number,
  y: number,
  font: string,
  color: string,
  align: CanvasTextAlign = 'left',
): void {
  pen.font = `${font} sans-serif`;
  pen.fillStyle = color;
  pen.textAlign = align;
  pen.fillText(text, x, y);
}
