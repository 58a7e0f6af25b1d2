// What the app's own native modules offer, and the events that they send. They are plain React Native
// modules: a method whose answer nobody needs gives nothing at all, and not a promise.
import type {
  HardwareInputState,
  HardwareKeyEvent,
  HardwareMouseEvent,
} from '../input/hardwareEvents';

export type AppModules = {
  /** Draws a viewer's messages, and a line to answer in, over other apps. */
  ChatNotifications: {
    setup(): void;
    needsOverlayPermission(): Promise<boolean>;
    requestOverlayPermission(): void;
    notify(sender: string, text: string): Promise<boolean>;
    openComposer(): Promise<boolean>;
    dismissAll(): void;
  };
  /** Mutes the microphone inside the media stack, so that nothing of it leaves the phone. */
  MicMute: {
    setMuted(on: boolean): Promise<boolean>;
    isInstalled(): Promise<boolean>;
  };
  /** Attached keyboards and mice. While captured, keys reach the app alone and not the device. */
  HardwareInput: {
    setKeyboardCapture(on: boolean): void;
    getInputState(): Promise<HardwareInputState>;
  };
  /** Touches and types for a viewer, through the app's accessibility service and its own keyboard.
   * Points are physical pixels. */
  RemoteControl: {
    isServiceEnabled(): Promise<boolean>;
    isServiceConnected?(): Promise<boolean>;
    openAccessibilitySettings(): void;
    getScreenSize(): Promise<unknown>;
    tap(x: number, y: number): void;
    longPress(x: number, y: number): void;
    swipe(x1: number, y1: number, x2: number, y2: number, durationMs: number): void;
    globalAction(action: 'back' | 'home' | 'recents' | 'power'): void;
    volumeUp(): void;
    volumeDown(): void;
    volumeMute(): void;
    typeText(text: string): void;
    deleteBackward(): void;
    pressEnter(): void;
    isImeEnabled(): Promise<boolean>;
    isImeSelected(): Promise<boolean>;
    openImeSettings(): void;
    showImePicker(): void;
    rememberAndSwitchToZqrIme(): Promise<boolean>;
    restorePreviousIme(): Promise<boolean>;
  };
  /** Dims the phone's screen, which takes the right to change the system's settings. */
  ScreenPrivacy: {
    isWriteSettingsGranted(): Promise<boolean>;
    requestWriteSettings(): Promise<boolean>;
    setMasked(on: boolean): Promise<boolean>;
    restoreIfNeeded(): Promise<boolean>;
  };
  /** Films and photographs the phone's own screen into its gallery, rules its soft keyboard, and
   * keeps a host going while the app is in the background. */
  ScreenRecord: {
    startRecording(): Promise<unknown>;
    stopRecording(): Promise<unknown>;
    captureScreenshot(): Promise<unknown>;
    /** While on, the window keeps its size when the soft keyboard opens. */
    setSoftInputAdjustNothing(on: boolean): void;
    forceShowKeyboard(): void;
    forceHideKeyboard(): void;
    getImeInsetHeight(): Promise<unknown>;
    setSpeakerphoneOn(on: boolean): void;
    setKeepScreenOn(on: boolean): void;
    showResumeNotification(): void;
    cancelResumeNotification(): void;
    /** While on, "ZqrHostHeartbeat" comes about once a second. */
    setHostKeepAlive(on: boolean): Promise<boolean>;
    setHostCapturePaused?(paused: boolean): Promise<boolean>;
    isHostCaptureAlive?(): Promise<unknown>;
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
  /** Writes who is watching over everything on the phone's screen. */
  WatermarkOverlay: {
    setIdentity(identity: string | null): Promise<boolean>;
    clear(): Promise<boolean>;
  };
  ZqrAppTask: { moveTaskToBack(): unknown };
  /** The light of the camera behind a video track. */
  ZqrTorch: {
    setTorch(trackId: string, on: boolean): Promise<unknown>;
    isTorchAvailable(trackId: string): Promise<boolean>;
  };
  /** Captures what this phone plays, and plays the sound of a remote device, packet by packet. */
  ZqrAudio: {
    isCaptureAvailable(): Promise<boolean>;
    startCapture(): Promise<boolean>;
    stopCapture(): void;
    startPlayer(): Promise<boolean>;
    writePacket(base64: string): void;
    stopPlayer(): void;
  };
};

export type AppDeviceEvents = {
  /** What the phone's user answers to a viewer's message over other apps. */
  reply: string;
  /** A packet of the phone's sound, as Base64. */
  ZqrAudioPacket: string;
  ZqrHostHeartbeat: { seq: number };
  ZQRHardwareKey: HardwareKeyEvent;
  ZQRHardwareMouse: HardwareMouseEvent;
  ZQRHardwareInputDevices: HardwareInputState;
};
