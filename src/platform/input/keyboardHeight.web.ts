// How much of the page the soft keyboard covers.
import { ScreenRecord } from '../capture/ScreenRecord';

/** A browser always knows what a keyboard hides of its page; on a desktop, that is nothing. */
export const TELLS_KEYBOARD_HEIGHT = true;

export function readKeyboardHeight(_navigationBar: number): Promise<number> {
  return ScreenRecord.getImeInsetHeight();
}
