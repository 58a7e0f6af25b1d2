// The phone's own keyboard over the session: how it types, and the room that it takes.
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Store } from '#/common/Store';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { readKeyboardHeight, TELLS_KEYBOARD_HEIGHT } from '#/platform/input/keyboardHeight';
import { useSettings } from '#/settings/SettingsProvider';
import type { ViewSize } from '../geometry/pictureRect';
import type { Panels } from '../ground/usePanels';
import type { RemoteControls } from '../input/RemoteControls';
import { type ComposerState, INITIAL_COMPOSER_STATE } from './composer';
import { effectiveKeyboardInputMode, type KeyboardInputMode } from './keyboardMode';
import {
  INITIAL_IME_WATCH,
  nextImeWatch,
  sessionKeyboardPad,
  shownKeyboardHeight,
} from './keyboardRoom';
import { usePictureFills } from './usePictureFills';

const WATCH_MS = 150;

export type SoftKeyboard = {
  isOpen: boolean;
  mode: KeyboardInputMode;
  /** In points; 0 while it is closed. */
  height: number;
  /** The space to leave under the picture, so that the keyboard hides none of it. */
  pad: number;
  setComposerHeight: (height: number) => void;
  /** The line that is being composed: it outlasts its field, and stays until it is sent. A store, since
   * keyboards may change and send it before anything is drawn. */
  line: Store<ComposerState>;
};

export function useSoftKeyboard(
  controls: RemoteControls,
  panels: Panels,
  {
    screen,
    isAttached,
    secureDesktop,
    modifiersActive,
  }: {
    screen: ViewSize;
    /** A physical keyboard takes the place of this one. */
    isAttached: boolean;
    secureDesktop: boolean;
    modifiersActive: boolean;
  },
): SoftKeyboard {
  const { keyboardInputMode } = useSettings().settings;
  const { viewport } = controls;
  const isOpen = panels.isOpen('keyboard');
  const mode = effectiveKeyboardInputMode({
    preferred: keyboardInputMode,
    secureDesktop,
    modifiersActive,
  });

  // The screen before may have left it open.
  useEffect(() => void ScreenRecord.forceHideKeyboard(), []);

  const close = useEffectEvent(() => panels.toggle('keyboard', false));
  useEffect(() => {
    if (isAttached && isOpen) close();
  }, [isAttached, isOpen]);

  const height = useKeyboardHeight(isOpen, screen, close);
  const [composerHeight, setComposerHeight] = useState(0);
  const [line] = useState(() => new Store(INITIAL_COMPOSER_STATE));
  const frame = useSyncExternalStore(viewport.frame.subscribe, viewport.frame.get);
  const fill = usePictureFills(viewport);
  const hasRoomBeside = mode === 'direct' && screen.width > screen.height;
  const pad = sessionKeyboardPad({
    ...screen,
    keyboardHeight: height,
    extraHeight: hasRoomBeside ? 0 : composerHeight,
    frame,
    fill,
  });
  return { isOpen, mode, height, pad, setComposerHeight, line };
}

/** The native module doesn't tell when the keyboard moves, so it is looked at. */
function useKeyboardHeight(
  isOpen: boolean,
  { width, height }: ViewSize,
  onClosed: () => void,
): number {
  const [measured, setMeasured] = useState(0);
  const { bottom: navigationBar } = useSafeAreaInsets();
  const tellClosed = useEffectEvent(onClosed);
  useEffect(() => {
    if (!isOpen) return;
    let watch = INITIAL_IME_WATCH;
    let isCurrent = true;
    const look = async () => {
      const imeHeight = await readKeyboardHeight(navigationBar);
      if (!isCurrent) return;
      const isReliable = TELLS_KEYBOARD_HEIGHT || height > width;
      const { state, closed } = nextImeWatch(watch, imeHeight, isReliable);
      watch = state;
      if (closed) tellClosed();
      setMeasured(imeHeight);
    };
    void look();
    const looking = setInterval(() => void look(), WATCH_MS);
    return () => {
      isCurrent = false;
      clearInterval(looking);
    };
  }, [isOpen, width, height, navigationBar]);

  if (!isOpen) return 0;
  return TELLS_KEYBOARD_HEIGHT ? measured : shownKeyboardHeight(measured, height);
}
