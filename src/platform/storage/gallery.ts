// The phone's gallery.
import { File, Paths } from 'expo-file-system';

/** Fails when the gallery doesn't take the image. */
export async function saveToGallery(name: string, image: Uint8Array<ArrayBuffer>): Promise<void> {
  // Loaded with the first image: it fails at once in a build without its native half.
  const { Asset, requestPermissionsAsync } = await import('expo-media-library');
  // Newer phones take images without being asked; on older ones the gallery itself says no.
  await requestPermissionsAsync(true);
  const file = new File(Paths.cache, name);
  try {
    await file.write(image);
    await Asset.create(file.uri);
  } finally {
    if (file.exists) file.delete();
  }
}
