// Puts a text on this device's clipboard.
import { setStringAsync } from 'expo-clipboard';

/** True when the clipboard took it. The system shows no preview of a secret. */
export function copyText(text: string, isSecret = false): Promise<boolean> {
  const taken = isSecret
    ? setStringAsync(text, { android: { isSensitive: true } })
    : setStringAsync(text);
  return taken.catch(() => false);
}
