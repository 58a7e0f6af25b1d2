// How the screen uses the width that it has.
/** On a very wide screen the content stays together in the middle. */
export const WIDEST = 1280;

const PANEL_WIDTH = 380;
/** On a small phone on its side the panel gives way, so that the machines' names can be read. */
const LEAST_LIST_WIDTH = 350;

const HEADER_ACTIONS_W = 260;
const HEADER_TITLE_MIN_W = 190;
const LARGEST_FONT_SCALE = 1.5;

/** Whether the header's buttons stand below its title, since they don't fit beside it. */
export function isHeaderStacked({
  usableWidth,
  fontScale,
}: {
  usableWidth: number;
  fontScale: number;
}): boolean {
  const scale = Number.isFinite(fontScale)
    ? Math.min(Math.max(fontScale, 1), LARGEST_FONT_SCALE)
    : 1;
  return usableWidth - HEADER_ACTIONS_W < HEADER_TITLE_MIN_W * scale;
}

export type ScreenLayout = {
  /** The ways to connect stand beside the list, not below it. */
  sideBySide: boolean;
  /** How wide they are there. */
  panelWidth: number;
  /** What remains for the list. */
  listWidth: number;
  /** The list is too narrow for a machine's details to stand on one line. */
  narrow: boolean;
  /** In large letters any button would cut a machine's name and its ID short. */
  tight: boolean;
};

/** A phone on its side has too little height for anything but side by side. */
type Window = { width: number; height: number; fontScale: number };

export function layoutFor({ width, height, fontScale }: Window): ScreenLayout {
  const sideBySide = width >= 900 || (width > height && width >= 640);
  const panelWidth = Math.min(PANEL_WIDTH, width - LEAST_LIST_WIDTH);
  const listWidth = sideBySide ? width - panelWidth : width;
  return {
    sideBySide,
    panelWidth,
    listWidth,
    narrow: listWidth < 560,
    tight: listWidth / fontScale < 290,
  };
}
