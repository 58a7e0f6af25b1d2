// The two ways in which the phone's own keyboard types: each key at once, or whole texts written with
// the keyboard's suggestions.
import type { AppSettings } from '#/settings/settingsRecord';

export type KeyboardInputMode = AppSettings['keyboardInputMode'];

/** Where the remote machine asks for a secret, or a modifier is held, keys go out one by one. */
export function effectiveKeyboardInputMode({
  preferred,
  secureDesktop,
  modifiersActive,
}: {
  preferred: KeyboardInputMode;
  secureDesktop: boolean;
  modifiersActive: boolean;
}): KeyboardInputMode {
  return secureDesktop || modifiersActive ? 'direct' : preferred;
}

export function nextKeyboardInputMode(mode: KeyboardInputMode): KeyboardInputMode {
  return mode === 'suggestions' ? 'direct' : 'suggestions';
}
