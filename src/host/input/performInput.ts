// Has the phone do what a viewer's input asks for.
import { RemoteControl } from '#/platform/input/RemoteControl';
import type { HostGesture } from './HidGestureTranslator';

export const ANDROID_ACTIONS = [
  'back',
  'home',
  'recents',
  'power',
  'volume_up',
  'volume_down',
  'volume_mute',
] as const;

export type AndroidAction = (typeof ANDROID_ACTIONS)[number];

export function performGesture(gesture: HostGesture): void {
  switch (gesture.type) {
    case 'tap':
      RemoteControl.tap(gesture.x, gesture.y);
      break;
    case 'longPress':
      RemoteControl.longPress(gesture.x, gesture.y);
      break;
    case 'swipe':
      RemoteControl.swipe(gesture.x1, gesture.y1, gesture.x2, gesture.y2, gesture.durationMs);
      break;
    case 'scroll':
      RemoteControl.scroll(gesture.x, gesture.y, gesture.dx, gesture.dy, gesture.durationMs);
      break;
    case 'text':
      RemoteControl.typeText(gesture.text);
      break;
    case 'deleteBackward':
      RemoteControl.deleteBackward();
      break;
    case 'enter':
      RemoteControl.pressEnter();
      break;
    case 'globalAction':
      performAndroidAction(gesture.action);
      break;
    case 'volume':
      performAndroidAction(`volume_${gesture.action}`);
      break;
  }
}

export function performAndroidAction(action: AndroidAction): void {
  if (action === 'volume_up') RemoteControl.volumeUp();
  else if (action === 'volume_down') RemoteControl.volumeDown();
  else if (action === 'volume_mute') RemoteControl.volumeMute();
  else RemoteControl.globalAction(action);
}
