// Dims the phone's screen for a viewer, and says what viewers are then told.
import { ScreenPrivacy } from '#/platform/window/ScreenPrivacy';
import { mobileHostBlackScreenError } from '#/webrtc/channels/blackScreen';
import type { BlackScreenError } from '#/webrtc/channels/hidMessages';

/** A screen is said to be masked only when it is. */
export async function maskScreen(on: boolean): Promise<{ on: boolean; error?: BlackScreenError }> {
  const applied = await ScreenPrivacy.setMasked(on);
  if (applied || !on) return { on };
  return { on: false, error: mobileHostBlackScreenError(ScreenPrivacy.isAvailable) };
}
