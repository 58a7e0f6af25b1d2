/** A browser always knows what a keyboard hides of its page; on a desktop, that is nothing. */
export const TELLS_KEYBOARD_HEIGHT = true;
