// The light of the camera behind a video track. Nothing here throws: a refusal says why.
import { asObject } from '#/common/json';
import { agrees, attempt } from '../modules/attempt';
import { nativeModule } from '../modules/nativeModule';

const native = nativeModule('ZqrTorch');

const REFUSALS = [
  'no_module',
  'no_track',
  'not_camera2',
  'no_session',
  'no_flash',
  'reflection',
  'camera_error',
  'timeout',
  'native_error',
] as const;

export type TorchRefusal = (typeof REFUSALS)[number];
export type TorchResult = { applied: true } | { applied: false; reason: TorchRefusal };

export const ZqrTorch = {
  isAvailable: native !== null,

  async setTorch(trackId: string, on: boolean): Promise<TorchResult> {
    if (!native) return { applied: false, reason: 'no_module' };
    const result = asObject(await attempt(() => native.setTorch(trackId, on)));
    if (result?.applied === true) return { applied: true };
    const reason = REFUSALS.find((known) => known === result?.reason);
    return { applied: false, reason: reason ?? 'native_error' };
  },

  isTorchAvailable: (trackId: string) => agrees(() => native?.isTorchAvailable(trackId)),
};
