// The app's own native modules, done with what a browser has.

import { browserScreenRecord } from '../capture/browserScreenRecord';
import { browserHardwareInput } from '../input/browserHardwareInput';
import { browserAudio } from '../sound/browserAudio';
import type { AppModules } from './appModules';
import { standIn } from './standIns';

const microphones = new Set<MediaStreamTrack>();
let microphoneMuted = false;

/** Puts a microphone's track under the mute, also for mutes that were asked before it existed. */
export function holdMicrophone(track: MediaStreamTrack): void {
  microphones.add(track);
  track.enabled = !microphoneMuted;
  track.addEventListener('ended', () => microphones.delete(track));
}

export const browserModules: { [Name in keyof AppModules]: AppModules[Name] | null } = {
  // What the app does without these two is what a browser can do.
  TransferSync: null,
  ZqrFileIo: null,
  HardwareInput: browserHardwareInput,
  MicMute: {
    async setMuted(on) {
      standIn('MicMute').use(`setMuted ${on}`);
      microphoneMuted = on;
      for (const track of microphones) track.enabled = !on;
      return true;
    },
    async isInstalled() {
      standIn('MicMute').use('isInstalled');
      return standIn('MicMute').mood !== 'refuses';
    },
  },
  ScreenRecord: browserScreenRecord,
  ZqrAudio: browserAudio,
};
