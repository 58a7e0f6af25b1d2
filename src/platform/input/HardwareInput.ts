// Keyboards and mice attached to the phone. Nothing here throws: without the native module, or when it
// fails, there are none.
import { attempt } from '../modules/attempt';
import { nativeModule, onDeviceEvent } from '../modules/nativeModule';
import {
  type HardwareInputState,
  type HardwareKeyEvent,
  type HardwareMouseEvent,
  readInputState,
  readKeyEvent,
  readMouseEvent,
} from './hardwareEvents';

const native = nativeModule('HardwareInput');

function hear<Event>(event: Event | null, listener: (event: Event) => void): void {
  if (event) listener(event);
}

export const HardwareInput = {
  isAvailable: native !== null,

  /** While on, the keyboard's keys come to `onKey` and do nothing else on the device. */
  setKeyboardCapture(on: boolean): void {
    void attempt(() => native?.setKeyboardCapture(on));
  },

  async getInputState(): Promise<HardwareInputState> {
    return readInputState(await attempt(() => native?.getInputState()));
  },

  // Each gives the way to stop listening.
  onKey: (listener: (event: HardwareKeyEvent) => void) =>
    onDeviceEvent('ZQRHardwareKey', (event) => hear(readKeyEvent(event), listener)),
  onMouse: (listener: (event: HardwareMouseEvent) => void) =>
    onDeviceEvent('ZQRHardwareMouse', (event) => hear(readMouseEvent(event), listener)),
  onDevices: (listener: (state: HardwareInputState) => void) =>
    onDeviceEvent('ZQRHardwareInputDevices', (state) => listener(readInputState(state))),
};
