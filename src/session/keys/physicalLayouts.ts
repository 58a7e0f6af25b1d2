// The layouts that a user can choose for a physical keyboard.
import type { TextKey } from '#/i18n/i18n';
import type { PhysicalKeyboardLayout } from '#/settings/settingsRecord';

/** In the order of the menu. */
const LABELS = {
  auto: 'settings.kbLayoutAuto',
  'fr-CA': 'settings.kbLayoutFrCa',
  'fr-FR': 'settings.kbLayoutFrFr',
  'es-ES': 'settings.kbLayoutEsEs',
  'de-DE': 'settings.kbLayoutDeDe',
  'pt-BR': 'settings.kbLayoutPtBr',
} satisfies Record<PhysicalKeyboardLayout, TextKey>;

const isKnown = (layout: string): layout is PhysicalKeyboardLayout => Object.hasOwn(LABELS, layout);

export const PHYSICAL_KEYBOARD_LAYOUTS = Object.keys(LABELS).filter(isKnown);

/** Stored settings may name a layout that this version does not have. */
export function physicalKeyboardLayoutLabelKey(layout: PhysicalKeyboardLayout): TextKey {
  return LABELS[isKnown(layout) ? layout : 'auto'];
}
