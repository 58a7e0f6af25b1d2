// The pictures that a host can share: the phone's screen and its cameras.
import { PermissionsAndroid } from 'react-native';
import { type MediaStream, type MediaStreamTrack, mediaDevices } from 'react-native-webrtc';

export type CameraFacing = 'environment' | 'user';

/** Android takes the camera from an app that isn't in front. The library neither tells of that nor
 * opens it again: the track stays "live" and has no more frames. */
export const CAMERA_ENDS_IN_BACKGROUND: boolean = true;

/** Android asks the user each time; a refusal fails with "NotAllowedError". */
export function captureScreen(): Promise<MediaStream> {
  return mediaDevices.getDisplayMedia({ android: { createConfigForDefaultDisplay: true } });
}

/** Gives null when the user doesn't allow the camera. */
export async function captureCamera(facingMode: CameraFacing): Promise<MediaStream | null> {
  const answer = await PermissionsAndroid.request('android.permission.CAMERA').catch(() => null);
  if (answer !== 'granted') return null;
  return mediaDevices.getUserMedia({ audio: false, video: { facingMode } });
}

/** Moves a live track to the other camera; fails when there is none. */
export async function turnCamera(track: MediaStreamTrack, facingMode: CameraFacing): Promise<void> {
  // A device ID would win over the facing.
  const { width, height, frameRate } = track.getSettings();
  await track.applyConstraints({ width, height, frameRate, facingMode });
}

/** A stopped track still holds the camera, or the service that films the screen. */
export function freeStream(stream: MediaStream): void {
  stream.release();
}

/** Android counts what other apps play as a recording. */
export async function askToRecordSound(): Promise<void> {
  await PermissionsAndroid.request('android.permission.RECORD_AUDIO');
}

export function mayRecordSound(): Promise<boolean> {
  return PermissionsAndroid.check('android.permission.RECORD_AUDIO');
}
