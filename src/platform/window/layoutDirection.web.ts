// A browser has no layout switch; this one keeps its two settings in page storage and, like
// Android's, follows the device's language until it is told otherwise.
import { standIn } from '../modules/standIns';

/** A browser leaves the alignment of every text as it is told. */
export const MIRRORS_TEXT_ALIGN = false;

const ALLOW_KEY = 'layout.allowRtl';
const FORCE_KEY = 'layout.forceRtl';
const RTL_LANGUAGES = ['ar', 'fa', 'he', 'iw', 'ur'];

function launchDirection(): boolean {
  const language = (navigator.language || '').split('-')[0] ?? '';
  if (localStorage.getItem(ALLOW_KEY) === 'false') return false;
  return localStorage.getItem(FORCE_KEY) === 'true' || RTL_LANGUAGES.includes(language);
}

const rtl = launchDirection();
document.documentElement.dir = rtl ? 'rtl' : 'ltr';

/** The direction in force in this launch. */
export function isLayoutRtl(): boolean {
  return rtl;
}

export function allowRtlLayout(allow: boolean): void {
  localStorage.setItem(ALLOW_KEY, String(allow));
}

export function forceRtlLayout(force: boolean): void {
  localStorage.setItem(FORCE_KEY, String(force));
}

export async function reloadApp(reason: string): Promise<void> {
  standIn('reload').use(reason);
  window.location.reload();
}
