// What a session asks of the phone's own window, until it is over.
import { useEffect } from 'react';
import { lockLandscape, unlockOrientation } from '#/platform/orientation';
import { allowScreenCapture, forbidScreenCapture } from '#/platform/ownScreen';
import { ScreenRecord } from '#/platform/ScreenRecord';
import { enterImmersive, exitImmersive } from '#/platform/systemBars';
import { useSettings } from '#/settings/SettingsProvider';
import type { Panels } from '../usePanels';

export function useWindow(captureBlocked: boolean, panels: Panels): void {
  const { lockOrientation, immersive } = useSettings().settings;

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
  const hasWritingSheet = (['chat', 'terminal', 'copilot'] as const).some(panels.isOpen);
  const isWriting = hasWritingSheet && !panels.isOpen('keyboard');
  useEffect(() => {
    console.info('[kbd] session fenêtre', isWriting ? 'ADJUST_RESIZE' : 'ADJUST_NOTHING');
    void ScreenRecord.setKeyboardOverlay(!isWriting);
    return () => void ScreenRecord.setKeyboardOverlay(false);
  }, [isWriting]);
}
