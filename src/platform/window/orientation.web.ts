// A page turns with its device; only one that fills the screen could keep it from doing so.
import { standIn } from '../modules/standIns';

export function lockLandscape(): void {
  standIn('Orientation').calls.push('landscape');
}

export function unlockOrientation(): void {
  standIn('Orientation').calls.push('free');
}
