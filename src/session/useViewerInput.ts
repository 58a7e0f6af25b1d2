// Everything that this device has to act on the remote machine with: fingers, its own keyboard, and
// what is attached to it.
import { useSyncExternalStore } from 'react';
import type { ViewSize } from './geometry/pictureRect';
import type { Panels } from './ground/usePanels';
import type { RemoteControls } from './input/RemoteControls';
import type { AllowedGestures } from './input/TouchGestures';
import { useAttachedInput } from './input/useAttachedInput';
import { usePointing } from './input/usePointing';
import type { SessionKeyboard } from './keyboard/KeyboardContext';
import { usePhysicalKeyboard } from './keyboard/usePhysicalKeyboard';
import { type SoftKeyboard, useSoftKeyboard } from './keyboard/useSoftKeyboard';

type Surroundings = {
  panels: Panels;
  screen: ViewSize;
  connected: boolean;
  hidOpen: boolean;
  toolsOnly: boolean;
  /** The remote machine asks for something secret. */
  isSecure: boolean;
};

type ViewerInput = {
  hasMouse: boolean;
  /** What bare fingers may do on the picture. */
  fingers: AllowedGestures;
  keyboard: SessionKeyboard;
  softKeyboard: SoftKeyboard;
};

export function useViewerInput(
  controls: RemoteControls,
  { panels, screen, connected, hidOpen, toolsOnly, isSecure }: Surroundings,
): ViewerInput {
  const { hasKeyboard, hasMouse } = useAttachedInput();
  const fingers = usePointing(controls, {
    hardwareMouse: hasMouse,
    annotating: panels.isOpen('annotate'),
    toolsOnly,
  });
  usePhysicalKeyboard(controls, { connected, hidOpen, hardwareKeyboard: hasKeyboard });
  const heldModifiers = useSyncExternalStore(controls.modifiers.subscribe, controls.modifiers.get);
  const softKeyboard = useSoftKeyboard(controls, panels, {
    screen,
    isAttached: hasKeyboard,
    secureDesktop: isSecure,
    modifiersActive: heldModifiers.length > 0,
  });
  const { toggleModifier } = controls;
  return {
    hasMouse,
    fingers,
    keyboard: { isAttached: hasKeyboard, heldModifiers, toggleModifier },
    softKeyboard,
  };
}
