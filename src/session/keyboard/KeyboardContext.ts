// What the bars show and change of the session's keyboards. The phone's own keyboard opens and closes
// as the panel "keyboard".
import { createContext, useContext } from 'react';
import type { HeldModifiers, ModifierName } from '../keys/modifiers';

export type SessionKeyboard = {
  /** A physical keyboard is attached, so the phone's own has nothing to do. */
  isAttached: boolean;
  heldModifiers: HeldModifiers;
  toggleModifier: (name: ModifierName) => void;
};

export const KeyboardContext = createContext<SessionKeyboard | null>(null);

export function useSessionKeyboard(): SessionKeyboard {
  const keyboard = useContext(KeyboardContext);
  if (!keyboard) throw new Error('useSessionKeyboard must be used within a session screen');
  return keyboard;
}
