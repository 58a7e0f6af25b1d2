// A browser asks by itself when a page first listens, so the page listens for a moment.
import type { Rationale } from 'react-native';

export async function askForMicrophone(_rationale: Rationale): Promise<boolean> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    for (const track of stream.getTracks()) track.stop();
    return true;
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotAllowedError') return false;
    throw error;
  }
}
