// The phone's gallery, to which the app only ever adds.
import { File, Paths } from 'expo-file-system';
import { Asset, requestPermissionsAsync } from 'expo-media-library';

const WRITE_ONLY = true;

export async function askToAddToGallery(): Promise<boolean> {
  return (await requestPermissionsAsync(WRITE_ONLY, [])).granted;
}

/** Copies a file into the gallery under the file's own name; rejects when it is not taken. */
export async function addToGallery(uri: string): Promise<void> {
  // The library leaves behind what it has copied of a file that doesn't fit.
  if (new File(uri).size > Paths.availableDiskSpace) throw new Error('Espace insuffisant');
  await Asset.create(uri);
}
