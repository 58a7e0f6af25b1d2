// The session's client as a tool sheet holds it: it may ask and listen, but neither take a callback
// from its owner nor end the session.
import type { CallbackSlots } from './CallbackSlots';
import type { WebRTCClient } from './WebRTCClient';

type OwnersOnly =
  'connect' | 'requestConnection' | 'retryConnection' | 'disconnect' | 'suspend' | 'resume';

export type BorrowedClient = Omit<WebRTCClient, keyof CallbackSlots | OwnersOnly> & {
  readonly [Name in keyof CallbackSlots]: Pick<CallbackSlots[Name], 'listen'>;
};
