// The pictures that a browser can share: the drawn phone as its "screen", and its own camera. The
// stand-in "ScreenCaptureConsent" plays the user at Android's question, "Camera" at the camera's.
import { standIn } from '../modules/standIns';
import { captureDrawnPhone } from './browserScreen';

export type CameraFacing = 'environment' | 'user';

export const CAMERA_ENDS_IN_BACKGROUND: boolean = false;

const REFUSED = 'NotAllowedError';

export async function captureScreen(): Promise<MediaStream> {
  if (!standIn('ScreenCaptureConsent').obeys('ask')) throw new DOMException('Declined', REFUSED);
  return captureDrawnPhone();
}

/** Gives null when the user doesn't allow the camera. */
export async function captureCamera(facingMode: CameraFacing): Promise<MediaStream | null> {
  if (!standIn('Camera').obeys(`open ${facingMode}`)) return null;
  try {
    return await navigator.mediaDevices.getUserMedia({ audio: false, video: { facingMode } });
  } catch (error) {
    if (error instanceof DOMException && error.name === REFUSED) return null;
    throw error;
  }
}

/** Moves a live track to the other camera; fails when there is none. */
export async function turnCamera(track: MediaStreamTrack, facingMode: CameraFacing): Promise<void> {
  await track.applyConstraints({ facingMode: { exact: facingMode } });
  if (track.getSettings().facingMode !== facingMode) throw new Error('There is no other camera');
}

/** A browser frees a stream whose tracks have stopped. */
export function freeStream(_stream: MediaStream): void {}

/** The drawn phone's sound needs no microphone. */
export async function askToRecordSound(): Promise<void> {
  standIn('SoundPermission').use('ask');
}

export async function mayRecordSound(): Promise<boolean> {
  return standIn('SoundPermission').obeys('check');
}
