// Dims the phone's screen while a viewer works on it. False stands for a missing module and for a
// failure alike: nothing here throws.
import { agrees } from '../modules/attempt';
import { nativeModule } from '../modules/nativeModule';

const native = nativeModule('ScreenPrivacy');

export const ScreenPrivacy = {
  isAvailable: native !== null,

  /** Dimming needs the right to change the system's settings. */
  isWriteSettingsGranted: () => agrees(() => native?.isWriteSettingsGranted()),

  /** Sends the user to the system's page for that right. */
  requestWriteSettings: () => agrees(() => native?.requestWriteSettings()),

  /** Gives whether the screen is now as asked. */
  setMasked: (on: boolean) => agrees(() => native?.setMasked(on)),

  /** Ends a dimming that outlived the run of the app that asked for it. */
  restoreIfNeeded: () => agrees(() => native?.restoreIfNeeded()),
};
