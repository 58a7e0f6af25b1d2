// What a phone's native part does for a host, done in a browser: to the drawn phone where that shows,
// and otherwise recorded.
import { startWorkerClock } from '../device/workerClock';
import type { AppModules } from '../modules/appModules';
import { sendDeviceEvent } from '../modules/deviceEvents';
import { standIn } from '../modules/standIns';
import { drawnPhone } from './browserScreen';

const BEAT_MS = 1000;

let stopBeating: (() => void) | null = null;
let beats = 0;

const upkeep = () => standIn('ScreenRecord');

export const browserHostUpkeep = {
  setSpeakerphoneOn: async (on: boolean) => upkeep().use(`setSpeakerphoneOn ${on}`),
  setKeepScreenOn: async (on: boolean) => upkeep().use(`setKeepScreenOn ${on}`),
  showResumeNotification: async () => upkeep().use('showResumeNotification'),
  cancelResumeNotification: async () => upkeep().use('cancelResumeNotification'),

  async setHostKeepAlive(on: boolean) {
    stopBeating?.();
    stopBeating = null;
    if (!upkeep().obeys(`setHostKeepAlive ${on}`)) return false;
    if (on) {
      stopBeating = startWorkerClock(BEAT_MS, () => {
        beats += 1;
        sendDeviceEvent('ZqrHostHeartbeat', { seq: beats });
      });
    }
    return true;
  },

  async setHostCapturePaused(paused: boolean) {
    if (!upkeep().obeys(`setHostCapturePaused ${paused}`)) return false;
    return drawnPhone()?.setPaused(paused) ?? false;
  },

  async isHostCaptureAlive() {
    return upkeep().obeys('isHostCaptureAlive') ? drawnPhone()?.isFilmed : null;
  },
};

/** Dimming doesn't show in a phone's capture, so there is nothing to draw. */
export const browserPrivacy: AppModules['ScreenPrivacy'] = {
  isWriteSettingsGranted: async () => standIn('ScreenPrivacy').obeys('isWriteSettingsGranted'),
  requestWriteSettings: async () => standIn('ScreenPrivacy').obeys('requestWriteSettings'),
  setMasked: async (on) => standIn('ScreenPrivacy').obeys(`setMasked ${on}`),
  restoreIfNeeded: async () => standIn('ScreenPrivacy').obeys('restoreIfNeeded'),
};

async function writeOver(call: string, identity: string | null): Promise<boolean> {
  if (!standIn('WatermarkOverlay').obeys(call)) return false;
  const phone = drawnPhone();
  if (phone) phone.model.watermark = identity;
  return true;
}

export const browserWatermark: AppModules['WatermarkOverlay'] = {
  setIdentity: (identity) => writeOver(`setIdentity ${identity}`, identity),
  clear: () => writeOver('clear', null),
};

/** Told to refuse, it is a camera without a flash. */
export const browserTorch: AppModules['ZqrTorch'] = {
  async setTorch(_trackId, on) {
    const applied = standIn('ZqrTorch').obeys(`setTorch ${on}`);
    return applied ? { applied } : { applied, reason: 'no_flash' };
  },
  isTorchAvailable: async () => standIn('ZqrTorch').obeys('isTorchAvailable'),
};
