// The device's switch between left-to-right and right-to-left layout. A change shows after a reload.
import { reloadAppAsync } from 'expo';
import { I18nManager } from 'react-native';

/** Android turns the alignment of plain texts round by itself, but not that of inputs. */
export const MIRRORS_TEXT_ALIGN = true;

/** The direction in force in this launch. */
export function isLayoutRtl(): boolean {
  return I18nManager.getConstants().isRTL;
}

export function allowRtlLayout(allow: boolean): void {
  I18nManager.allowRTL(allow);
}

export function forceRtlLayout(force: boolean): void {
  I18nManager.forceRTL(force);
}

export async function reloadApp(reason: string): Promise<void> {
  await reloadAppAsync(reason);
}
