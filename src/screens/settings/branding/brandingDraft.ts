// An organisation's branding while it is edited.
import type { BrandingUpdate, PublicBranding } from '#/api/organizations';
import type { DominantColors } from '../logo/dominantColors';
import type { ProcessedLogo } from '../logo/processLogo';

export type BrandingDraft = DominantColors & {
  /** An image data URL, or empty. */
  logo: string;
  /** Somebody has chosen colours: those of a new logo are then only proposed. */
  hasColors: boolean;
  suggestion: DominantColors | null;
};

export const isColor = (text: string) => /^#[0-9a-f]{6}$/i.test(text.trim());

export function draftOf(stored: PublicBranding | null): BrandingDraft {
  const primary = stored?.colorPrimary ?? '';
  const secondary = stored?.colorSecondary ?? '';
  const hasColors = primary !== '' || secondary !== '';
  return { logo: stored?.logo ?? '', primary, secondary, hasColors, suggestion: null };
}

export function withLogo(draft: BrandingDraft, { dataUrl, colors }: ProcessedLogo): BrandingDraft {
  if (!colors || draft.hasColors) return { ...draft, logo: dataUrl, suggestion: colors };
  return { ...draft, logo: dataUrl, ...colors, hasColors: true };
}

/** What is sent of it; null when a colour is none. */
export function updateOf({ logo, primary, secondary }: BrandingDraft): BrandingUpdate | null {
  const [colorPrimary, colorSecondary] = [primary.trim(), secondary.trim()];
  if ([colorPrimary, colorSecondary].some((text) => text && !isColor(text))) return null;
  return {
    ...(logo && { logo }),
    ...(colorPrimary && { colorPrimary }),
    ...(colorSecondary && { colorSecondary }),
  };
}
