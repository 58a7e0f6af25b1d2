// The app's own native modules, done with what a browser has.

// Not only at their first use: a disk can be looked at, and its space is known, from the start.
import '../storage/disk';
import '../storage/pickers';
import {
  browserHostUpkeep,
  browserPrivacy,
  browserTorch,
  browserWatermark,
} from '../capture/browserHostServices';
import { browserScreenRecord } from '../capture/browserScreenRecord';
import { browserHardwareInput } from '../input/browserHardwareInput';
import { browserRemoteControl } from '../input/browserRemoteControl';
import { browserChatNotifications } from '../notifications/browserChatNotifications';
import { browserAudio } from '../sound/browserAudio';
import { trackMute } from '../sound/trackMute';
import type { AppModules } from './appModules';
import { standIn } from './standIns';

export const browserModules: { [Name in keyof AppModules]: AppModules[Name] | null } = {
  // What the app does without these two is what a browser can do.
  TransferSync: null,
  ZqrFileIo: null,
  ChatNotifications: browserChatNotifications,
  HardwareInput: browserHardwareInput,
  MicMute: {
    async setMuted(on) {
      standIn('MicMute').use(`setMuted ${on}`);
      return trackMute.setMuted(on);
    },
    async isInstalled() {
      standIn('MicMute').use('isInstalled');
      return standIn('MicMute').mood !== 'refuses';
    },
  },
  RemoteControl: browserRemoteControl,
  ScreenPrivacy: browserPrivacy,
  ScreenRecord: { ...browserScreenRecord, ...browserHostUpkeep },
  WatermarkOverlay: browserWatermark,
  ZqrAppTask: {
    // A page has no way to the background.
    moveTaskToBack: () => standIn('ZqrAppTask').obeys('moveTaskToBack'),
  },
  ZqrTorch: browserTorch,
  ZqrAudio: browserAudio,
};
