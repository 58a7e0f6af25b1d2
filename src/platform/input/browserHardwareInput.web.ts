// The page's own keyboard and mouse, in place of those attached to a phone. `play.attach` says which
// of them count as attached.
import type { AppModules } from '../modules/appModules';
import { sendDeviceEvent } from '../modules/deviceEvents';
import { offerPlay, standIn } from '../modules/standIns';
import { captureKeyboard } from './browserKeyboard';
import type { HardwareInputState } from './hardwareEvents';

// Whoever has only a touch screen, or a browser that plays one, wants the touch keyboard and gestures.
const hasPointingDevice = matchMedia('(any-pointer: fine)').matches;
let attached: HardwareInputState = { hasKeyboard: hasPointingDevice, hasMouse: hasPointingDevice };

offerPlay('attach', ({ keyboard, mouse }: { keyboard?: boolean; mouse?: boolean }) => {
  attached = {
    hasKeyboard: keyboard ?? attached.hasKeyboard,
    hasMouse: mouse ?? attached.hasMouse,
  };
  sendDeviceEvent('ZQRHardwareInputDevices', attached);
});

let stopCapture: (() => void) | undefined;

export const browserHardwareInput: AppModules['HardwareInput'] = {
  async setKeyboardCapture(on) {
    stopCapture?.();
    stopCapture = undefined;
    standIn('HardwareInput').use(`setKeyboardCapture ${on}`);
    if (on) stopCapture = captureKeyboard((event) => sendDeviceEvent('ZQRHardwareKey', event));
  },
  async getInputState() {
    standIn('HardwareInput').use('getInputState');
    return attached;
  },
};
