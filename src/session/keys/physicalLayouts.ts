// The layouts that a user can choose for a physical keyboard.
import type { TextKey } from '#/i18n/i18n';
import type { PhysicalKeyboardLayout } from '#/settings/settingsRecord';

const LABELS: ReadonlyMap<PhysicalKeyboardLayout, TextKey> = new Map([
  ['auto', 'settings.kbLayoutAuto'],
  ['fr-CA', 'settings.kbLayoutFrCa'],
  ['fr-FR', 'settings.kbLayoutFrFr'],
  ['es-ES', 'settings.kbLayoutEsEs'],
  ['de-DE', 'settings.kbLayoutDeDe'],
  ['pt-BR', 'settings.kbLayoutPtBr'],
]);

/** In the order of the menu. */
export const PHYSICAL_KEYBOARD_LAYOUTS: readonly PhysicalKeyboardLayout[] = [...LABELS.keys()];

/** Stored settings may name a layout that this version does not have. */
export function physicalKeyboardLayoutLabelKey(layout: PhysicalKeyboardLayout): TextKey {
  return LABELS.get(layout) ?? 'settings.kbLayoutAuto';
}
