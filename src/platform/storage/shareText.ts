// Offers a text to other apps. Whether one takes it is the user's business, so this never fails.
import { Share } from 'react-native';

export async function shareText(message: string): Promise<void> {
  await Share.share({ message }).catch(() => undefined);
}
