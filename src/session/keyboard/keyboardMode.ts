// Which way the keys go: each at once, as whole texts written with the phone keyboard's suggestions, or,
// from a physical keyboard, past the app to the remote machine.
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

/** What is typed into a field of the app's own, a password above all, must not leave as keys. */
export function capturesPhysicalKeyboard(now: {
  connected: boolean;
  hidOpen: boolean;
  hardwareKeyboard: boolean;
  /** A sheet or dialog of the app takes text. */
  appTakesText: boolean;
}): boolean {
  return now.connected && now.hidOpen && now.hardwareKeyboard && !now.appTakesText;
}
