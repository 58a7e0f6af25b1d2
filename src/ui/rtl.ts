// What the device doesn't turn round by itself under a right-to-left layout: arrows, the side of
// inputs, and the letter spacing of scripts whose letters touch.
import type { TextStyle } from 'react-native';
import { baseLanguage } from '#/i18n/languages';
import { isLayoutRtl, MIRRORS_TEXT_ALIGN } from '#/platform/window/layoutDirection';

type TextKind = 'text' | 'input';

const MIRRORED_ICONS: ReadonlySet<string> = new Set([
  ...['arrow-back', 'arrow-forward', 'chevron-back', 'chevron-forward'].flatMap((glyph) => [
    glyph,
    `${glyph}-outline`,
    `${glyph}-sharp`,
  ]),
  'log-in',
  'log-in-outline',
  'log-out',
  'log-out-outline',
]);

/** The languages whose letters touch. */
const JOINED_SCRIPTS: ReadonlySet<string> = new Set(['ar', 'fa', 'ur']);

const TITLE_TRACKING = -0.5;

function isDirectionalIcon(glyph: string): boolean {
  return MIRRORED_ICONS.has(glyph);
}

export function directionalIconStyle(glyph: string): TextStyle | undefined {
  return isLayoutRtl() && isDirectionalIcon(glyph) ? { transform: [{ scaleX: -1 }] } : undefined;
}

function nativeMirrorsTextAlign(kind: TextKind): boolean {
  return kind === 'text' && MIRRORS_TEXT_ALIGN;
}

export function startAlign(kind: TextKind, rtl: boolean): 'left' | 'right' {
  return rtl && !nativeMirrorsTextAlign(kind) ? 'right' : 'left';
}

export function endAlign(kind: TextKind, rtl: boolean): 'left' | 'right' {
  return rtl && !nativeMirrorsTextAlign(kind) ? 'left' : 'right';
}

export function textStartStyle(): TextStyle {
  return { textAlign: startAlign('text', isLayoutRtl()) };
}

export function textEndStyle(): TextStyle {
  return { textAlign: endAlign('text', isLayoutRtl()) };
}

export function inputStartStyle(): TextStyle {
  return { textAlign: startAlign('input', isLayoutRtl()) };
}

/** Keeps the parts of a figure such as "2 Mo / 5 Mo" in their order under a right-to-left layout. */
export function leftToRight(text: string): string {
  return isLayoutRtl() ? `\u2066${text}\u2069` : text;
}

function usesJoinedScript(language: string): boolean {
  return JOINED_SCRIPTS.has(baseLanguage(language).toLowerCase());
}

export function trackingFor(language: string, spacing: number): number {
  return usesJoinedScript(language) ? 0 : spacing;
}

/**
 * The letter spacing of titles: `titleTrackingStyle(useLanguage())`. It takes the language, because
 * the compiler computes a call without arguments only once in a component's life.
 */
export function titleTrackingStyle(language: string): TextStyle {
  return { letterSpacing: trackingFor(language, TITLE_TRACKING) };
}
