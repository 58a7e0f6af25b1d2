// In place of the camera that reads QR codes: it is allowed, and sees what a test holds before it.
type Listener = { onRead: (text: string) => void };

export const camera: Listener = { onRead: () => undefined };

export const askForCamera = async () => true;

export function QrCamera({ onRead }: Listener) {
  camera.onRead = onRead;
  return null;
}
