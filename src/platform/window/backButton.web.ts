// A browser's own back button leaves the page. `play.back` presses the one that a phone has.
import { offerPlay } from '../modules/standIns';

const listeners: (() => boolean)[] = [];

offerPlay('back', () => void listeners.findLast((listener) => listener()));

export function onBackButton(listener: () => boolean): () => void {
  const own = () => listener();
  listeners.push(own);
  return () => void listeners.splice(listeners.indexOf(own), 1);
}
