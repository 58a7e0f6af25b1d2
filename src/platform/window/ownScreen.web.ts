// A page can't keep anybody from photographing it.
import { standIn } from '../modules/standIns';

export function forbidScreenCapture(): void {
  standIn('ScreenCapture').calls.push('forbid');
}

export function allowScreenCapture(): void {
  standIn('ScreenCapture').calls.push('allow');
}
