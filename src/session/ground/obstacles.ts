// May the viewer act on what it sees? `RemoteControls` keeps the answer; whatever acts, or offers to, asks it.
import type { HostFacts } from './HostFacts';

export type Circumstances = Pick<
  HostFacts,
  'cameraSource' | 'neverControlled' | 'controlAvailable'
> & {
  /** The viewer keeps itself from it. */
  viewOnly: boolean;
};

/** What keeps the viewer from it; of several, the one that the viewer can do least about. "notNow": somebody
 * at the phone can change that, and input still goes there. */
export type Obstacle = 'camera' | 'neverControlled' | 'viewOnly' | 'notNow';

export function obstacleIn(now: Circumstances): Obstacle | null {
  if (now.cameraSource) return 'camera';
  if (now.neverControlled) return 'neverControlled';
  if (now.viewOnly) return 'viewOnly';
  return now.controlAvailable === false ? 'notNow' : null;
}

/** The picture takes no tap and no key, whatever the viewer chooses. */
export function isOnlySeen(obstacle: Obstacle | null): boolean {
  return obstacle === 'camera' || obstacle === 'neverControlled';
}

/** Nothing of the viewer's input leaves. */
export function onlyWatches(obstacle: Obstacle | null): boolean {
  return isOnlySeen(obstacle) || obstacle === 'viewOnly';
}
