// Shows a viewer's messages over other apps, and takes the user's replies there. Nothing here throws:
// a missing module shows nothing and says so.
import { agrees, attempt } from '../modules/attempt';
import { eventText } from '../modules/eventText';
import { nativeModule, onModuleEvent } from '../modules/nativeModule';

const native = nativeModule('ChatNotifications');

export const ChatNotifications = {
  setup: () => void attempt(() => native?.setup()),
  needsOverlayPermission: () => agrees(() => native?.needsOverlayPermission()),
  requestOverlayPermission: () => void attempt(() => native?.requestOverlayPermission()),
  /** Gives whether the message shows. */
  notify: (sender: string, text: string) => agrees(() => native?.notify(sender, text)),
  /** Gives whether it opened. */
  openComposer: () => agrees(() => native?.openComposer()),
  dismissAll: () => void attempt(() => native?.dismissAll()),

  addReplyListener(listener: (text: string) => void): { remove(): void } {
    return { remove: onModuleEvent('ChatNotifications', 'reply', eventText(listener)) };
  },
};
