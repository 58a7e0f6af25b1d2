// In the browser the page's own address is the link that opened the app, given with the scheme that
// a phone would see. `play.link` delivers a link to the running app.
import { offerPlay, standIn } from '../modules/standIns';

const launchedWith = window.location.href.replace(/^http:/, 'https:');
const listeners = new Set<(link: string) => void>();

if (window.location.pathname !== '/') window.history.replaceState(null, '', '/');

offerPlay('link', (link: string) => {
  for (const listener of listeners) listener(link);
});

export async function launchLink(): Promise<string | null> {
  return launchedWith;
}

export function onLink(listener: (link: string) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export async function openLink(link: string): Promise<void> {
  standIn('links').use(link);
  window.open(link, '_blank', 'noopener');
}
