// Whether the picture takes its whole area, whatever its shape: then the keyboard and the bars have no black
// beside it to lie on.
import { useSyncExternalStore } from 'react';
import { useSettings } from '#/settings/SettingsProvider';
import type { Viewport } from '../geometry/Viewport';
import { isZoomed } from '../geometry/zoom';

export function usePictureFills({ zoom }: Viewport): boolean {
  const zoomed = useSyncExternalStore(zoom.subscribe, () => isZoomed(zoom.get()));
  return useSettings().settings.videoFit === 'cover' || zoomed;
}
