// What the app's own native modules offer, and the events that they send.
import type { HardwareInputState, HardwareKeyEvent, HardwareMouseEvent } from './hardwareEvents';

export type AppModules = {
  /** Mutes the microphone inside the media stack, so that nothing of it leaves the phone. */
  MicMute: {
    setMuted(on: boolean): Promise<boolean>;
    isInstalled(): Promise<boolean>;
  };
  /** Attached keyboards and mice. While captured, keys reach the app alone and not the device. */
  HardwareInput: {
    setKeyboardCapture(on: boolean): Promise<void>;
    getInputState(): Promise<HardwareInputState>;
  };
};

export type AppDeviceEvents = {
  ZqrHostHeartbeat: { seq: number };
  ZQRHardwareKey: HardwareKeyEvent;
  ZQRHardwareMouse: HardwareMouseEvent;
  ZQRHardwareInputDevices: HardwareInputState;
};
