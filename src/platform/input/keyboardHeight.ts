/** Some of Android's keyboards show without telling how high they are. */
export const TELLS_KEYBOARD_HEIGHT = false;
