// Fingers and an attached mouse point at the remote picture; what one of them does, the others leave.
import { useEffect } from 'react';
import { HardwareInput } from '#/platform/input/HardwareInput';
import type { RemoteControls } from './RemoteControls';
import { allowedGestures, type Surroundings } from './TouchGestures';

export function usePointing(
  controls: RemoteControls,
  { hardwareMouse, annotating, toolsOnly, isCamera }: Surroundings,
): void {
  useEffect(() => HardwareInput.onMouse((event) => controls.pointer.onMouse(event)), [controls]);
  useEffect(() => {
    if (!hardwareMouse) return;
    controls.pointer.release();
    return () => controls.pointer.releaseMouse();
  }, [controls, hardwareMouse]);
  useEffect(() => {
    controls.gestures.allow(allowedGestures({ hardwareMouse, annotating, toolsOnly, isCamera }));
  }, [controls, hardwareMouse, annotating, toolsOnly, isCamera]);
  useEffect(() => controls.setCamera(isCamera), [controls, isCamera]);
}
