// Fingers and an attached mouse point at the remote picture; what one of them does, the others leave.
import { useEffect } from 'react';
import { HardwareInput } from '#/platform/input/HardwareInput';
import type { RemoteControls } from './RemoteControls';
import { type AllowedGestures, allowedGestures, type Surroundings } from './TouchGestures';

/** Gives what bare fingers may do. */
export function usePointing(controls: RemoteControls, now: Surroundings): AllowedGestures {
  const { hardwareMouse } = now;
  const allowed = allowedGestures(now);
  useEffect(() => HardwareInput.onMouse((event) => controls.pointer.onMouse(event)), [controls]);
  useEffect(() => {
    if (!hardwareMouse) return;
    controls.pointer.release();
    return () => controls.pointer.releaseMouse();
  }, [controls, hardwareMouse]);
  useEffect(() => controls.gestures.allow(allowed), [controls, allowed]);
  return allowed;
}
