// Remote control in a browser: the gestures land on the drawn phone. Told to refuse, it is a phone
// whose accessibility service and keyboard are switched off.
import { drawnPhone, UPRIGHT_SIZE } from '../capture/browserScreen';
import type { AppModules } from '../modules/appModules';
import { standIn } from '../modules/standIns';

let isKeyboardSelected = false;
let hadKeyboardBefore: boolean | null = null;

const obeys = (...call: (string | number)[]) => standIn('RemoteControl').obeys(call.join(' '));

/** What is asked every few seconds is not recorded. */
function isOn(): boolean {
  const control = standIn('RemoteControl');
  if (control.mood === 'fails') control.use('poll');
  return control.mood !== 'refuses';
}

/** The phone that a gesture lands on, when the service is there to perform it. */
const target = (...call: (string | number)[]) => (obeys(...call) ? drawnPhone()?.model : undefined);

export const browserRemoteControl: AppModules['RemoteControl'] = {
  isServiceEnabled: async () => isOn(),
  isServiceConnected: async () => isOn(),
  openAccessibilitySettings: () => void obeys('openAccessibilitySettings'),
  getScreenSize: async () => drawnPhone()?.model.size ?? UPRIGHT_SIZE,

  tap: (x, y) => target('tap', x, y)?.touch({ x, y }, 'tap'),
  longPress: (x, y) => target('longPress', x, y)?.touch({ x, y }, 'longPress'),
  swipe: (x1, y1, x2, y2, ms) =>
    target('swipe', x1, y1, x2, y2, ms)?.swipe({ x: x1, y: y1 }, { x: x2, y: y2 }, ms),
  globalAction: (action) => target('globalAction', action)?.press(action),
  volumeUp: () => target('volumeUp')?.turnVolume(1),
  volumeDown: () => target('volumeDown')?.turnVolume(-1),
  volumeMute: () => target('volumeMute')?.turnVolume(Number.NEGATIVE_INFINITY),
  typeText: (text) => target('typeText', text)?.type(text),
  deleteBackward: () => target('deleteBackward')?.deleteBackward(),
  pressEnter: () => target('pressEnter')?.enter(),

  isImeEnabled: async () => isOn(),
  isImeSelected: async () => isOn() && isKeyboardSelected,
  openImeSettings: () => void obeys('openImeSettings'),

  showImePicker() {
    if (obeys('showImePicker')) isKeyboardSelected = true;
  },

  async rememberAndSwitchToZqrIme() {
    if (!obeys('rememberAndSwitchToZqrIme')) return false;
    hadKeyboardBefore ??= isKeyboardSelected;
    isKeyboardSelected = true;
    return true;
  },

  async restorePreviousIme() {
    if (!obeys('restorePreviousIme') || hadKeyboardBefore === null) return false;
    isKeyboardSelected = hadKeyboardBefore;
    hadKeyboardBefore = null;
    return true;
  },
};
