// The phone's gallery, to which the app only ever adds.
import { Asset, requestPermissionsAsync } from 'expo-media-library';

const WRITE_ONLY = true;

export async function askToAddToGallery(): Promise<boolean> {
  return (await requestPermissionsAsync(WRITE_ONLY, [])).granted;
}

/** Copies a file into the gallery under the file's own name; rejects when it is not taken. */
export async function addToGallery(uri: string): Promise<void> {
  await Asset.create(uri);
}
