// Whether the picture takes its whole area, whatever its shape: then the keyboard and the bars have no black
// beside it to lie on.
import { useSyncExternalStore } from 'react';
import { useSettings } from '#/settings/SettingsProvider';
import type { Viewport } from '../geometry/Viewport';

export function usePictureFills({ isMagnified }: Viewport): boolean {
  const magnified = useSyncExternalStore(isMagnified.subscribe, isMagnified.get);
  return useSettings().settings.videoFit === 'cover' || magnified;
}
