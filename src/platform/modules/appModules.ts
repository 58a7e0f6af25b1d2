// What the app's own native modules offer, and the events that they send.
import type {
  HardwareInputState,
  HardwareKeyEvent,
  HardwareMouseEvent,
} from '../input/hardwareEvents';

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
  /** Films and photographs the phone's own screen into its gallery, and rules its soft keyboard. */
  ScreenRecord: {
    startRecording(): Promise<unknown>;
    stopRecording(): Promise<unknown>;
    captureScreenshot(): Promise<unknown>;
    /** While on, the window keeps its size when the soft keyboard opens. */
    setSoftInputAdjustNothing(on: boolean): Promise<void>;
    forceShowKeyboard(): Promise<void>;
    forceHideKeyboard(): Promise<void>;
    getImeInsetHeight(): Promise<unknown>;
  };
  /** Plays the sound of a remote device, packet by packet. */
  ZqrAudio: {
    startPlayer(): Promise<boolean>;
    writePacket(base64: string): void;
    stopPlayer(): Promise<void>;
  };
};

export type AppDeviceEvents = {
  ZqrHostHeartbeat: { seq: number };
  ZQRHardwareKey: HardwareKeyEvent;
  ZQRHardwareMouse: HardwareMouseEvent;
  ZQRHardwareInputDevices: HardwareInputState;
};
