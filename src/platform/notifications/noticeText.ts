// How much of a text goes into a notice. Android shows little more of it, and others may write it: the
// library hands it to the system several times at once, and the app ends when that is over a megabyte.
const MOST_SHOWN = 5000;

export const noticeText = (text: string): string => text.slice(0, MOST_SHOWN);
