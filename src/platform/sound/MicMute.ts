// The mute inside the phone's media stack. Without it, the app never sends any microphone sound.
import { nativeModule } from '../modules/nativeModule';

const native = nativeModule('MicMute');

/** False stands for a missing module and for a failure alike: nothing here throws. */
export const MicMute = {
  isAvailable: native !== null,

  async setMuted(on: boolean): Promise<boolean> {
    return (await native?.setMuted(on).catch(() => false)) ?? false;
  },

  async isInstalled(): Promise<boolean> {
    return (await native?.isInstalled().catch(() => false)) ?? false;
  },
};
