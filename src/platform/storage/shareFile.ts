// Hands one of the app's own files to another app: the only way to a file in the app's folder.
import { shareAsync } from 'expo-sharing';

/** Resolves when the share sheet closes, whether the file was taken or not. */
export async function shareFile(uri: string): Promise<void> {
  await shareAsync(uri);
}
