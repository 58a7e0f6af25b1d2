// A page can't draw over other apps, so the app shows its chat itself. Told to refuse, the stand-in
// plays a phone that would, once it is allowed to.
import type { AppModules } from '../modules/appModules';
import { standIn } from '../modules/standIns';

const self = () => standIn('ChatNotifications');

async function cannot(call: string): Promise<boolean> {
  self().use(call);
  return false;
}

export const browserChatNotifications: AppModules['ChatNotifications'] = {
  setup: async () => self().use('setup'),
  needsOverlayPermission: async () => !self().obeys('needsOverlayPermission'),
  requestOverlayPermission: async () => self().use('requestOverlayPermission'),
  notify: () => cannot('notify'),
  openComposer: () => cannot('openComposer'),
  dismissAll: async () => self().use('dismissAll'),
};
