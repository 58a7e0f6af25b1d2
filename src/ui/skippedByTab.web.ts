/** For what a keyboard's user can do otherwise, and needn't meet on the way. */
export const SKIPPED_BY_TAB = { tabIndex: -1 } as const;
