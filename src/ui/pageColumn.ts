// The column in which a screen's content stands: between the same margins on every phone, and on a
// tablet in the middle, as wide as the sheets that come over it.
import { space } from './theme';

export const CONTENT_WIDTH = 640;

export const PAGE_COLUMN = {
  width: '100%',
  maxWidth: CONTENT_WIDTH + 2 * space.lg,
  alignSelf: 'center',
  paddingHorizontal: space.lg,
} as const;
