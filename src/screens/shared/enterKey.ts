// What the Enter key of a field does.

/** Leads to the next field, with the soft keyboard left open. */
export const MOVES_ON = { enterKeyHint: 'next', submitBehavior: 'submit' } as const;

/** Sends the form. A phone puts its keyboard away; a browser, which alone heeds `blurOnSubmit`,
 * leaves the focus where it is. */
export const SENDS = {
  enterKeyHint: 'go',
  submitBehavior: 'blurAndSubmit',
  blurOnSubmit: false,
} as const;
