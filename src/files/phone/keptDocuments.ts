// The received documents that lie in the app's own folder. No file manager shows that folder, so only
// the app can tell of them and hand them on.
import { plainName } from '#/common/plainName';
import { Store } from '#/common/Store';
import { appFolder } from './appFolder';
import { appliquerCriteres, entryNamed } from './folderContent';
import { describeSavedLocation } from './receivedFiles';
import { listDirectory, nomDepuisUri } from './storage';

export type KeptDocument = { name: string; uri: string };

/** What visitors have sent since the app was started, newest first. */
export const arrivedDocuments = new Store<readonly KeptDocument[]>([]);

export function noteArrival(uri: string): void {
  const known = arrivedDocuments.get();
  if (describeSavedLocation(uri) !== 'app' || known.some((one) => one.uri === uri)) return;
  arrivedDocuments.set([{ name: nomDepuisUri(uri), uri }, ...known]);
}

/** What was there before, newest first. Never fails. */
export async function earlierDocuments(): Promise<KeptDocument[]> {
  const entries = await listDirectory(appFolder()).catch(() => []);
  const arrived = new Set(arrivedDocuments.get().map(({ name }) => name));
  const earlier = entries.filter(({ name, isDirectory }) => !isDirectory && !arrived.has(name));
  const { items } = await appliquerCriteres(
    earlier.map(({ name, uri }) => entryNamed(name, uri)),
    { sortKey: 'modified', sortDir: 'desc' },
  );
  return items.map(({ name, path }) => ({ name: plainName(name), uri: path }));
}
