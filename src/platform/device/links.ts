// Links that open the app, and links that the app opens.
import { Linking } from 'react-native';

export async function launchLink(): Promise<string | null> {
  return (await Linking.getInitialURL()) ?? null;
}

export function onLink(listener: (link: string) => void): () => void {
  const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
  return () => subscription.remove();
}

export async function openLink(link: string): Promise<void> {
  await Linking.openURL(link);
}
