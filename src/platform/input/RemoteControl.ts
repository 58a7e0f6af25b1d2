// Touches and keys that the phone performs for a viewer, and the two things that they need: the app's
// accessibility service and its own keyboard. Nothing here throws, and nobody waits for a gesture.
import { asNumber, asObject } from '#/common/json';
import { agrees, attempt } from '../modules/attempt';
import { nativeModule } from '../modules/nativeModule';

const native = nativeModule('RemoteControl');

/** In physical pixels, as the points of all gestures are. */
export type ScreenSize = { width: number; height: number };
type GlobalAction = 'back' | 'home' | 'recents' | 'power';

const fire = (call: () => unknown): void => void attempt(call);

export const RemoteControl = {
  isAvailable: native !== null,

  /** Whether the service is switched on in the system's settings. */
  isServiceEnabled: () => agrees(() => native?.isServiceEnabled()),

  /** Whether the service runs and can act. */
  isServiceConnected: () =>
    agrees(() =>
      native?.isServiceConnected ? native.isServiceConnected() : native?.isServiceEnabled(),
    ),

  openAccessibilitySettings: () => fire(() => native?.openAccessibilitySettings()),

  async getScreenSize(): Promise<ScreenSize | null> {
    const size = asObject(await attempt(() => native?.getScreenSize()));
    const width = asNumber(size?.width) ?? 0;
    const height = asNumber(size?.height) ?? 0;
    return width > 0 && height > 0 ? { width, height } : null;
  },

  tap: (x: number, y: number) => fire(() => native?.tap(x, y)),
  longPress: (x: number, y: number) => fire(() => native?.longPress(x, y)),
  swipe: (x1: number, y1: number, x2: number, y2: number, durationMs: number) =>
    fire(() => native?.swipe(x1, y1, x2, y2, durationMs)),
  scroll: (x: number, y: number, dx: number, dy: number, durationMs: number) =>
    fire(() => native?.swipe(x, y, x + dx, y + dy, durationMs)),
  globalAction: (action: GlobalAction) => fire(() => native?.globalAction(action)),
  volumeUp: () => fire(() => native?.volumeUp()),
  volumeDown: () => fire(() => native?.volumeDown()),
  volumeMute: () => fire(() => native?.volumeMute()),
  typeText: (text: string) => fire(() => native?.typeText(text)),
  deleteBackward: () => fire(() => native?.deleteBackward()),
  pressEnter: () => fire(() => native?.pressEnter()),

  isImeEnabled: () => agrees(() => native?.isImeEnabled()),
  isImeSelected: () => agrees(() => native?.isImeSelected()),
  openImeSettings: () => fire(() => native?.openImeSettings()),
  showImePicker: () => fire(() => native?.showImePicker()),
  /** Gives whether the app's keyboard is the current one now. */
  rememberAndSwitchToZqrIme: () => agrees(() => native?.rememberAndSwitchToZqrIme()),
  restorePreviousIme: () => agrees(() => native?.restorePreviousIme()),
};
