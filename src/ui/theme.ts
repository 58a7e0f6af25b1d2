// Colours, spacing, radii, font sizes and shadows of every screen but the remote picture's own.
import { createContext, useContext } from 'react';
import { useSettings } from '#/settings/SettingsProvider';

export { shadow } from './shadow';

/**
 * `useTone` appends "22" to `subtext`, `accent`, `success`, `warning` and `error` to get a faint
 * colour, "#3b82f6" becoming "#3b82f622". In both palettes these five must therefore stay
 * six-digit hex values; an `rgba()` would give an invalid colour.
 */
const dark = {
  bg: '#0b1220',
  cardBg: '#161f30',
  cardElevated: '#1c2740',
  inputBg: '#0e1626',
  text: '#f8fafc',
  subtext: '#94a3b8',
  placeholder: '#475569',
  border: '#243044',
  borderStrong: '#324056',
  accent: '#3b82f6',
  accentPressed: '#2563eb',
  accentSoft: 'rgba(59,130,246,0.14)',
  onAccent: '#ffffff',
  error: '#f87171',
  errorSoft: 'rgba(248,113,113,0.13)',
  success: '#22c55e',
  warning: '#fbbf24',
  onlineGreen: '#22c55e',
  offlineGray: '#64748b',
  switchOff: '#64748b',
  lastMachineBg: '#13294a',
  brand1: '#3b82f6',
  brand2: '#1d4ed8',
};

/**
 * Taken from the dark palette, so a colour added there is a type error until the light one has it
 * too.
 */
export type ColorPalette = Readonly<typeof dark>;

const light: ColorPalette = {
  bg: '#f1f5f9',
  cardBg: '#ffffff',
  cardElevated: '#ffffff',
  inputBg: '#f8fafc',
  text: '#0f172a',
  subtext: '#64748b',
  placeholder: '#94a3b8',
  border: '#e2e8f0',
  borderStrong: '#cbd5e1',
  accent: '#2563eb',
  accentPressed: '#1d4ed8',
  accentSoft: 'rgba(37,99,235,0.10)',
  onAccent: '#ffffff',
  error: '#dc2626',
  errorSoft: 'rgba(220,38,38,0.08)',
  success: '#16a34a',
  warning: '#d97706',
  onlineGreen: '#16a34a',
  offlineGray: '#94a3b8',
  switchOff: '#94a3b8',
  lastMachineBg: '#eff6ff',
  brand1: '#3b82f6',
  brand2: '#1d4ed8',
};

export const space = { xs: 4, sm: 8, md: 12, lg: 16, xl: 20, xxl: 28, xxxl: 36 } as const;
export const radius = { sm: 8, md: 12, lg: 16, xl: 22, pill: 999 } as const;
/**
 * `PickerList` sets `body` and `caption` in fixed line heights of 20 and 16, which a larger size
 * here may outgrow.
 */
export const font = {
  h1: 26,
  h2: 20,
  title: 17,
  body: 15,
  label: 13,
  caption: 12,
  micro: 11,
} as const;

function getColors(isDark: boolean): ColorPalette {
  return isDark ? dark : light;
}

/** Keeps the part of the app inside it dark or light, whatever the settings say. */
export const FixedLook = createContext<'dark' | 'light' | null>(null);

/**
 * Follows the settings and, through the context, the nearest `FixedLook` around the caller.
 */
export function useColors(): ColorPalette {
  const { isDark } = useSettings();
  const look = useContext(FixedLook);
  // Only null leaves the choice to the settings: "light" gives the light palette even where
  // `isDark` is true.
  return getColors(look ? look === 'dark' : isDark);
}
