// The app's own native modules, below the app's way to them: plain React Native ones.
import { offerPlainModule } from './bridge';

const words = (text: string) => text.split(/\s+/);

const ASKED: Record<string, string[]> = {
  ChatNotifications: words('needsOverlayPermission notify openComposer'),
  HardwareInput: ['getInputState'],
  MicMute: words('setMuted isInstalled'),
  RemoteControl: words(`isServiceEnabled isServiceConnected getScreenSize isImeEnabled isImeSelected
    rememberAndSwitchToZqrIme restorePreviousIme`),
  ScreenPrivacy: words('isWriteSettingsGranted requestWriteSettings setMasked restoreIfNeeded'),
  ScreenRecord: words(`startRecording stopRecording captureScreenshot getImeInsetHeight
    setHostKeepAlive setHostCapturePaused isHostCaptureAlive`),
  TransferSync: words('start update stop'),
  WatermarkOverlay: words('setIdentity clear'),
  ZqrAppTask: ['moveTaskToBack'],
  ZqrAudio: words('isCaptureAvailable startCapture startPlayer'),
  ZqrTorch: words('setTorch isTorchAvailable'),
};

const TOLD: Record<string, string[]> = {
  ChatNotifications: words('setup requestOverlayPermission dismissAll addListener removeListeners'),
  HardwareInput: ['setKeyboardCapture'],
  RemoteControl:
    words(`openAccessibilitySettings tap longPress swipe globalAction volumeUp volumeDown
    volumeMute typeText deleteBackward pressEnter openImeSettings showImePicker`),
  ScreenRecord:
    words(`setSoftInputAdjustNothing forceShowKeyboard forceHideKeyboard setSpeakerphoneOn
    setKeepScreenOn showResumeNotification cancelResumeNotification`),
  ZqrAudio: words('stopCapture writePacket stopPlayer addListener removeListeners'),
};

/** `method` gives what each method does, or nothing for one that an older module lacks. */
export function offerOwnModules(
  method: (name: string, isAsked: boolean) => ((...values: unknown[]) => unknown) | undefined,
): void {
  for (const [module, asked] of Object.entries(ASKED)) {
    const methods = [...asked, ...(TOLD[module] ?? [])];
    offerPlainModule(
      module,
      Object.fromEntries(methods.map((name) => [name, method(name, asked.includes(name))])),
    );
  }
}
