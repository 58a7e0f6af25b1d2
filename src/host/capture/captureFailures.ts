// Why a capture could not be had, and the words for it. The libraries fail with errors, with plain
// objects and with texts.
import { asObject, asText } from '#/common/json';
import type { TextKey } from '#/i18n/i18n';
import type { ShareMode } from '../ground/hostState';

const MOST_JSON_CHARACTERS = 300;
const REFUSAL = /not ?allowed|permission (denied|dismissed)|user (denied|cancel)/i;

export class CameraPermissionDeniedError extends Error {
  override readonly name = 'CameraPermissionDeniedError';
  readonly code = 'camera_permission_denied';

  constructor() {
    super('Camera permission denied');
  }
}

export function isCameraPermissionDenied(failure: unknown): boolean {
  return asObject(failure)?.code === 'camera_permission_denied';
}

/** A refused camera reads as a refusal too: ask `isCameraPermissionDenied` first. */
export function isScreenCaptureDenied(failure: unknown): boolean {
  const { name, message, code, constraintName } = asObject(failure) ?? {};
  return REFUSAL.test([failure, name, message, code, constraintName].map(asText).join(' '));
}

export function safeErrorMessage(failure: unknown): string {
  if (typeof failure === 'string') return failure.trim() || 'Error';
  const object = asObject(failure);
  if (!object) return String(failure);
  const { message, name, code } = object;
  const said = [message, name === 'Error' ? undefined : name, code].map(asText);
  return said.find((text) => text?.trim()) ?? asJson(object) ?? String(failure);
}

function asJson(object: object): string | undefined {
  try {
    const json = JSON.stringify(object);
    return json === '{}' ? undefined : json.slice(0, MOST_JSON_CHARACTERS);
  } catch {
    return undefined;
  }
}

export function shareModeSwitchErrorKey(target: ShareMode, failure: unknown): TextKey {
  if (target === 'camera') {
    return isCameraPermissionDenied(failure) ? 'camera.switchDeniedCamera' : 'camera.switchFailed';
  }
  return isScreenCaptureDenied(failure) ? 'camera.switchDeniedScreen' : 'camera.switchFailed';
}
