// A page has no bars of its own, and should not take the whole screen unless its user asks the browser.
import { standIn } from '../modules/standIns';

export function enterImmersive(): void {
  standIn('SystemBars').calls.push('hide');
}

export function exitImmersive(): void {
  standIn('SystemBars').calls.push('show');
}

type BarSigns = 'light' | 'dark';

export function styleButtons(_signs: BarSigns): void {}
