// The phone's gallery, to which the app only ever adds.
import { Asset, requestPermissionsAsync } from 'expo-media-library';
import { facts, space } from './disk';

const WRITE_ONLY = true;

export async function askToAddToGallery(): Promise<boolean> {
  return (await requestPermissionsAsync(WRITE_ONLY, [])).granted;
}

/** Copies a file into the gallery under the file's own name; rejects when it is not taken. */
export async function addToGallery(uri: string): Promise<void> {
  const file = await facts(uri);
  // The library would leave half a copy behind, which Android hides and keeps for days.
  if (file && file.size > space().freeBytes) throw new Error('No room for a copy in the gallery');
  await Asset.create(uri);
}
