// The mute inside the phone's media stack. While it isn't confirmed, the app sends no microphone sound.
import { nativeModule } from '../modules/nativeModule';
import { trackMute } from './trackMute';

const mute = nativeModule('MicMute') ?? trackMute;

/** False stands for a failure: nothing here throws. */
export const MicMute = {
  setMuted: (on: boolean): Promise<boolean> => mute.setMuted(on).catch(() => false),
  isInstalled: (): Promise<boolean> => mute.isInstalled().catch(() => false),
};
