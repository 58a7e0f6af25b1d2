// The file that the user wants to send.
import { pickDocument } from '#/platform/storage/pickers';
import { discard, fileInfo } from './storage';

type PickedFile = { uri: string; name: string; size: number };

/**
 * Null when the user cancels. `uri` is the app's own copy, for the caller to discard; making it can
 * take a while after `onChosen`. A file that cannot be read rejects rather than pass for an empty one.
 */
export async function pickFileForUpload(onChosen = () => {}): Promise<PickedFile | null> {
  const picked = await pickDocument(onChosen);
  if (!picked) return null;
  const { exists, size } = await fileInfo(picked.uri);
  if (exists && (size > 0 || !picked.size)) return { uri: picked.uri, name: picked.name, size };
  await discard(picked.uri);
  throw new Error('Fichier illisible');
}
