// What a session asks of the phone's own window, until it is over.
import { useEffect } from 'react';
import { keepScreenOn } from '#/platform/capture/keepScreenOn';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { lockLandscape, unlockOrientation } from '#/platform/window/orientation';
import { allowScreenCapture, forbidScreenCapture } from '#/platform/window/ownScreen';
import { enterImmersive, exitImmersive } from '#/platform/window/systemBars';
import { useSettings } from '#/settings/SettingsProvider';
import type { Panels } from './ground/usePanels';

type Standing = { isOver: boolean; captureBlocked: boolean };

export function useWindow({ isOver, captureBlocked }: Standing, panels: Panels): void {
  const { lockOrientation, immersive } = useSettings().settings;

  useEffect(() => {
    if (isOver) return;
    void keepScreenOn('session', true);
    return () => void keepScreenOn('session', false);
  }, [isOver]);

  useEffect(() => {
    if (!lockOrientation) return;
    lockLandscape();
    return unlockOrientation;
  }, [lockOrientation]);

  useEffect(() => {
    if (!immersive) return;
    enterImmersive();
    return exitImmersive;
  }, [immersive]);

  useEffect(() => {
    if (!captureBlocked) return;
    forbidScreenCapture();
    return allowScreenCapture;
  }, [captureBlocked]);

  // A sheet in which people write shrinks with the window; over the picture the keyboard just lies,
  // also when a chat stands beside it.
  const sheetOpen = sessionKeyboardSheetOpen({
    chat: panels.isOpen('chat'),
    terminal: panels.isOpen('terminal'),
    copilot: panels.isOpen('copilot'),
  });
  const adjustNothing = sessionWindowAdjustNothing(sheetOpen && !panels.isOpen('keyboard'));
  useEffect(() => {
    console.info('[kbd] session fenêtre', adjustNothing ? 'ADJUST_NOTHING' : 'ADJUST_RESIZE');
    void ScreenRecord.setKeyboardOverlay(adjustNothing);
    return () => void ScreenRecord.setKeyboardOverlay(false);
  }, [adjustNothing]);
}

type SessionSheets = { chat: boolean; terminal: boolean; copilot: boolean };

function sessionKeyboardSheetOpen({ chat, terminal, copilot }: SessionSheets): boolean {
  return chat || terminal || copilot;
}

/**
 * While no sheet that takes text is open, the session's window keeps its size and the keyboard lies
 * over the remote picture.
 */
function sessionWindowAdjustNothing(keyboardSheetOpen: boolean): boolean {
  return !keyboardSheetOpen;
}
