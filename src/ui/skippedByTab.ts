/** For what a keyboard's user can do otherwise, and needn't meet on the way. Android would also keep a screen
 * reader from pressing it, so there it stays a stop. */
export const SKIPPED_BY_TAB = {};
