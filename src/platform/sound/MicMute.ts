// The mute inside the phone's media stack. While it isn't confirmed, the app sends no microphone sound.
import { agrees } from '../modules/attempt';
import { nativeModule } from '../modules/nativeModule';
import { trackMute } from './trackMute';

const mute = nativeModule('MicMute') ?? trackMute;

/** False stands for a failure: nothing here throws. */
export const MicMute = {
  setMuted: (on: boolean) => agrees(() => mute.setMuted(on)),
  isInstalled: () => agrees(() => mute.isInstalled()),
};
