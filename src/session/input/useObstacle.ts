// Has the viewer's controls know what the remote device says of itself, and gives what keeps the viewer from
// acting on it.
import { useEffect, useSyncExternalStore } from 'react';
import type { HostFacts } from '../ground/HostFacts';
import type { Obstacle } from '../ground/obstacles';
import type { RemoteControls } from './RemoteControls';

export function useObstacle(
  controls: RemoteControls,
  { cameraSource, neverControlled, controlAvailable }: HostFacts,
): Obstacle | null {
  useEffect(
    () => controls.follow({ cameraSource, neverControlled, controlAvailable }),
    [controls, cameraSource, neverControlled, controlAvailable],
  );
  return useSyncExternalStore(controls.obstacle.subscribe, controls.obstacle.get);
}
