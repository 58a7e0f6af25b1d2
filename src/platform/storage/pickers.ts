// The system's pickers for a file and for a folder.
import { getDocumentAsync } from 'expo-document-picker';
import { StorageAccessFramework } from 'expo-file-system/legacy';
import { cacheFolder, copyToFile, remove } from './disk';
import type { PickedDocument } from './diskTypes';

let copies = 0;

/** Null when the user cancels. `onChosen` tells that the picker has closed and the copy begins. */
export async function pickDocument(
  onChosen: () => void,
  types = ['*/*'],
): Promise<PickedDocument | null> {
  // The picker's own copy would hold the screen still for as long as it takes.
  const { assets } = await getDocumentAsync({ type: types, copyToCacheDirectory: false });
  const chosen = assets?.[0];
  if (!chosen) return null;
  onChosen();
  copies += 1;
  const uri = `${cacheFolder()}zqr_pick_${Date.now().toString(36)}_${copies}`;
  try {
    await copyToFile(chosen.uri, uri);
  } catch (error) {
    await remove(uri).catch(() => {});
    throw error;
  }
  return { uri, name: chosen.name, size: chosen.size ?? undefined, type: chosen.mimeType };
}

/** Reached from here, a folder's address is its path. The picker's own "Downloads" gives numbers, and
 * nobody would know the folder or its files by them. */
const DOWNLOAD_FOLDER =
  'content://com.android.externalstorage.documents/document/primary%3ADownload';

/** The address of a tree that stays granted to the app. Rejects when the user cancels. */
export async function pickFolder(): Promise<string> {
  // The library's newer picker can't store this address when Android ends the window beneath it, and
  // takes the app along.
  const answer = await StorageAccessFramework.requestDirectoryPermissionsAsync(DOWNLOAD_FOLDER);
  if (!answer.granted) throw new Error('No folder chosen');
  return answer.directoryUri;
}
