// SHA-256 as lower-case hexadecimal text.
import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';

export async function sha256Hex(text: string): Promise<string> {
  return digestStringAsync(CryptoDigestAlgorithm.SHA256, text);
}
