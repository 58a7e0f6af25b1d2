// Keyboards and mice attached to the phone. Nothing here throws: without the native module, or when it
// fails, there are none.
import { nativeModule, onDeviceEvent } from '../modules/nativeModule';
import type { HardwareInputState, HardwareKeyEvent, HardwareMouseEvent } from './hardwareEvents';

const native = nativeModule('HardwareInput');
const NOTHING_ATTACHED: HardwareInputState = { hasKeyboard: false, hasMouse: false };

export const HardwareInput = {
  isAvailable: native !== null,

  /** While on, the keyboard's keys come to `onKey` and do nothing else on the device. */
  setKeyboardCapture(on: boolean): void {
    native?.setKeyboardCapture(on).catch(() => undefined);
  },

  async getInputState(): Promise<HardwareInputState> {
    return (await native?.getInputState().catch(() => undefined)) ?? NOTHING_ATTACHED;
  },

  // Each gives the way to stop listening.
  onKey: (listener: (event: HardwareKeyEvent) => void) => onDeviceEvent('ZQRHardwareKey', listener),
  onMouse: (listener: (event: HardwareMouseEvent) => void) =>
    onDeviceEvent('ZQRHardwareMouse', listener),
  onDevices: (listener: (state: HardwareInputState) => void) =>
    onDeviceEvent('ZQRHardwareInputDevices', listener),
};
