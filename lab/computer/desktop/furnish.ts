// The windows that lie on the computer's two displays.
import type { Clipboard } from '../Clipboard.ts';
import { AppWindow } from './AppWindow.ts';
import { Display } from './Display.ts';
import { PushButton } from './PushButton.ts';
import { ScrollList } from './ScrollList.ts';
import { TextField } from './TextField.ts';
import { drawWallpaper, EVENING, MORNING } from './wallpaper.ts';

/**
 * The functions are handed to the buttons by themselves, so each is called with the button as
 * "this" and can't reach its neighbours through it.
 */
interface DesktopActions {
  copyText(): void;
  copyImage(): void;
  playSound(): void;
  changeSettings(): void;
}

const GOODS = [
  'Oak boards',
  'Paper, A4',
  'Coffee beans',
  'Garden chairs',
  'Lamp oil',
  'Wool socks',
];
const TOWNS = ['Arbourne', 'Lindholm', 'Quayside', 'Marlow End', 'Pinefield'];

/**
 * Index 7 gives "8. Paper, A4" for Lindholm (7 % 6 = 1, 21 % 5 = 1). With 6 goods and 5 towns the
 * same pair returns after 30 rows.
 */
const deliveries = Array.from({ length: 60 }, (_, index) => {
  const goods = GOODS[index % GOODS.length] ?? '';
  return [`${index + 1}. ${goods}`, TOWNS[(index * 3) % TOWNS.length] ?? ''] as const;
});

export function furnish(clipboard: Clipboard, actions: DesktopActions): [Display, Display] {
  // Both text fields get the same clipboard, so what is copied in one can be pasted in the other.
  const notes = new TextField('Notes', { x: 20, y: 64, width: 820, height: 476 }, clipboard);
  // Places a button in a grid of two columns, measured in the window: row 1, column 1 lies at x
  // 310, y 264 and ends at 580, which leaves 20 of the window's 600.
  const button = (name: string, row: number, column: number, onPress: () => void) =>
    new PushButton(
      name,
      { x: 20 + column * 290, y: 190 + row * 74, width: 270, height: 58 },
      onPress,
    );
  // "Press here" gets no handler, so it shows its own counts; the four buttons below it show just
  // their names.
  const primary = new Display(1, drawWallpaper(1920, 1080, MORNING), [
    new AppWindow('Deliveries', { x: 1080, y: 520, width: 600, height: 440 }, [
      new ScrollList('Deliveries', { x: 20, y: 64, width: 560, height: 356 }, deliveries),
    ]),
    new AppWindow('Buttons', { x: 1080, y: 90, width: 600, height: 350 }, [
      new PushButton('Press here', { x: 20, y: 64, width: 560, height: 106 }),
      button('Copy a text', 0, 0, actions.copyText),
      button('Copy a picture', 0, 1, actions.copyImage),
      button('Play a sound', 1, 0, actions.playSound),
      button('Change settings…', 1, 1, actions.changeSettings),
    ]),
    new AppWindow('Notes', { x: 150, y: 130, width: 860, height: 560 }, [notes]),
  ]);
  const second = new Display(2, drawWallpaper(1280, 1024, EVENING), [
    new AppWindow('Message', { x: 210, y: 200, width: 860, height: 420 }, [
      new TextField('Message', { x: 20, y: 64, width: 820, height: 336 }, clipboard),
    ]),
  ]);
  return [primary, second];
}
