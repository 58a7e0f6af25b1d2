// The key combinations that a phone keyboard cannot type.
import type { TextKey } from '#/i18n/i18n';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { keyDown, keyUp } from './keyInputs';

type SystemShortcut = {
  label: TextKey;
  inputs: HidInput[];
  /** Whether the panel closes, to show what the shortcut did. */
  closesPanel: boolean;
};

/** In the order of their buttons. */
export const SYSTEM_SHORTCUTS: readonly SystemShortcut[] = [
  chord('session.sysWindows', 91),
  chord('session.sysAltTab', 18, 9),
  command('session.sysCtrlAltDel', 'send_sas'),
  chord('session.sysTaskMgr', 17, 16, 27),
  chord('session.sysShowDesktop', 91, 68),
  chord('session.sysExplorer', 91, 69),
  command('session.sysLock', 'lock_workstation'),
  chord('session.sysAltF4', 18, 115),
];

/** All keys go down in order, then up again from the last to the first. */
function chord(label: TextKey, ...keyCodes: number[]): SystemShortcut {
  const inputs = [...keyCodes.map(keyDown), ...[...keyCodes].reverse().map(keyUp)];
  return { label, inputs, closesPanel: true };
}

function command(label: TextKey, kind: 'send_sas' | 'lock_workstation'): SystemShortcut {
  return { label, inputs: [{ kind }], closesPanel: false };
}
