// How much of the window the soft keyboard covers.
import { Keyboard } from 'react-native';
import { ScreenRecord } from '../capture/ScreenRecord';

/** To the native module, some keyboards never tell how high they are. The system's own events tell
 * of every keyboard that shows. */
export const TELLS_KEYBOARD_HEIGHT = !ScreenRecord.isAvailable;

/** In view points from the window's lower edge, and 0 while it is closed. */
export async function readKeyboardHeight(navigationBar: number): Promise<number> {
  if (ScreenRecord.isAvailable) return ScreenRecord.getImeInsetHeight();
  const keyboard = Keyboard.metrics();
  // The events leave the navigation bar out. A floating keyboard covers nothing, yet it is open.
  return keyboard ? Math.max(1, keyboard.height + navigationBar) : 0;
}
