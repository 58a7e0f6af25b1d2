// The session's client as the features of its screen and the tool sheets hold it: they may ask and
// listen, but neither take a callback from its owner nor end the session.
import type { CallbackSlots } from './CallbackSlots';
import type { WebRTCClient } from './WebRTCClient';

type OwnersOnly =
  'connect' | 'requestConnection' | 'retryConnection' | 'disconnect' | 'suspend' | 'resume';

export type BorrowedClient = Omit<WebRTCClient, keyof CallbackSlots | OwnersOnly> & {
  readonly [Name in keyof CallbackSlots]: Pick<CallbackSlots[Name], 'listen'>;
};
