// How a computer of the lab behaves. Every choice can be made at the start and changed at any time.

export interface ComputerOptions {
  /** What the person in front of the computer says to a viewer who asks; "wait" leaves it to an
   * order of the test. */
  consent: 'accept' | 'refuse' | 'wait';
  consentAfterMs: number;
  /** Viewers come in without anybody being asked. */
  autoAccept: boolean;
  /** After a restart somebody is signed in at once. */
  autoLogin: boolean;
  canRestart: boolean;
  restartAfterMs: number;
  awayMs: number;
  /** Viewers reach the locked computer's sign-in screen. */
  signInReachable: boolean;
  password: string;
  /** Why even the right password doesn't open the computer. */
  signInFailure: 'password_expired' | 'account_locked' | null;
  /** What happens when a viewer approves a program's question. */
  elevation: 'works' | 'optin_disabled' | 'prompt_hidden' | 'failed';
  blackScreen: 'works' | 'unsupported' | 'denied' | 'failed';
  /** The picture travels as images on the "video" channel, or as a media track. */
  picture: 'frames' | 'track';
  /** How often a picture that stands still is sent again. Viewers take few pictures for a bad link. */
  stillFramesASecond: number;
  /** Something moves all the time, so that every frame is a new one. */
  restless: boolean;
  /** Whether the computer answers what tools ask: reports, scripts, installations. */
  answers: 'all' | 'refuse' | 'none';
  answerAfterMs: number;
  /** The person at the computer answers in the chat. */
  chats: boolean;
  /** A silent computer says nothing on the "file" channel, and a running transfer stands. */
  files: 'served' | 'silent';
  listedAtMost: number;
  listingAfterMs: number;
  /** Whether a download stops when the viewer says "pause". */
  heedsPause: boolean;
  /** Whether the computer says how much of an upload has arrived. */
  confirmsBytes: boolean;
  /** So many bytes are missing at the end of every transfer. */
  shortBy: number;
  fileBytesASecond: number | null;
  /** Transfers stand at this byte until it is null again. */
  holdAtByte: number | null;
  /** The next transfer that comes to this byte loses its connection, or only its channel. */
  dropAtByte: number | null;
  drops: 'connection' | 'channel';
}

export const USUAL: ComputerOptions = {
  consent: 'accept',
  consentAfterMs: 500,
  autoAccept: true,
  autoLogin: true,
  canRestart: true,
  restartAfterMs: 5000,
  awayMs: 8000,
  signInReachable: true,
  password: 'quiet-harbour',
  signInFailure: null,
  elevation: 'works',
  blackScreen: 'works',
  picture: 'frames',
  stillFramesASecond: 24,
  restless: false,
  answers: 'all',
  answerAfterMs: 300,
  chats: true,
  files: 'served',
  listedAtMost: 5000,
  listingAfterMs: 0,
  heedsPause: true,
  confirmsBytes: true,
  shortBy: 0,
  fileBytesASecond: null,
  holdAtByte: null,
  dropAtByte: null,
  drops: 'connection',
};
