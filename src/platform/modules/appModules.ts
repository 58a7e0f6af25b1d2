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
  /** Keeps the app working in the background during a transfer, under a notice. -1 is no percentage. */
  TransferSync: {
    start(channelName: string, title: string, text: string, percent: number): Promise<unknown>;
    update(title: string, text: string, percent: number): Promise<unknown>;
    stop(): Promise<unknown>;
  };
  /** Streams files to disk, each under a writer's id, and copies to and from chosen folders. */
  ZqrFileIo: {
    openWrite(id: string, path: string): void;
    openAppend(id: string, path: string, offset: number): void;
    appendBase64(id: string, base64: string): number;
    closeWrite(id: string): void;
    suspendWrite(id: string, path: string): number;
    abortWrite(id: string, path: string): void;
    copyToUri(path: string, document: string): void;
    copyFromUri?(document: string, path: string): void | Promise<void>;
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
