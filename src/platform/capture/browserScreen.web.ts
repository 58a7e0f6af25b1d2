// The "screen" that a browser shares is a small drawn phone. It is fetched when sharing starts; until
// then the stand-ins that act on it find nothing there.
import type { SharedPhone } from './drawnPhone/SharedPhone';

let phone: SharedPhone | null = null;

export const drawnPhone = (): SharedPhone | null => phone;

/** Films the drawn phone until the stream's track is stopped. */
export async function captureDrawnPhone(): Promise<MediaStream> {
  const { SharedPhone } = await import('./drawnPhone/SharedPhone');
  phone ??= new SharedPhone();
  return phone.capture();
}

/** The drawn phone's size in pixels while it stands upright. */
export const UPRIGHT_SIZE = { width: 480, height: 960 };
