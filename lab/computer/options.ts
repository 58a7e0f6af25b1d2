// How a computer of the lab behaves. Every choice can be made at the start and changed at any time.

export interface ComputerOptions {
  /** Decides on what it does its own way, as the lab's does. */
  seed: string;
  /** What the person in front of the computer says to a viewer who asks; "wait" leaves it to an
   * order of the test. */
  consent: 'accept' | 'refuse' | 'wait';
  consentAfterMs: number;
  /** Viewers come in without anybody being asked. */
  autoAccept: boolean;
  canRestart: boolean;
  restartAfterMs: number;
  awayMs: number;
  password: string;
  /** What happens when a viewer approves a program's question. */
  elevation: 'works' | 'optin_disabled' | 'prompt_hidden' | 'failed';
  /** The picture travels as images on the "video" channel, or as a media track. */
  picture: 'frames' | 'track';
  /** How often a picture that stands still is sent again. Viewers take few pictures for a bad link. */
  stillFramesASecond: number;
  /** Something moves all the time, so that every frame is a new one. */
  restless: boolean;
  /** Whether the computer answers what tools ask: reports, scripts, installations. */
  answers: 'all' | 'refuse' | 'none';
  answerAfterMs: number;
  /** Every so many answers to tools, the connection breaks in the answer's place: the work is done. 0 for
   * never. */
  losesAnswer: number;
  statisticsEveryMs: number;
  /** The person at the computer answers in the chat. */
  chats: boolean;
  /** A silent computer says nothing on the "file" channel, and a running transfer stands. */
  files: 'served' | 'silent';
  listingAfterMs: number;
  /** Whether a download stops when the viewer says "pause". */
  heedsPause: boolean;
  /** So many bytes are missing at the end of every transfer. */
  shortBy: number;
  /** Transfers stand at this byte until it is null again. */
  holdAtByte: number | null;
  /** The next transfer that comes to this byte loses its connection, or only its channel. */
  dropAtByte: number | null;
  drops: 'connection' | 'channel';
}

export const USUAL: ComputerOptions = {
  seed: '',
  consent: 'accept',
  consentAfterMs: 500,
  autoAccept: true,
  canRestart: true,
  restartAfterMs: 5000,
  awayMs: 8000,
  password: 'quiet-harbour',
  elevation: 'works',
  picture: 'frames',
  stillFramesASecond: 24,
  restless: false,
  answers: 'all',
  answerAfterMs: 300,
  losesAnswer: 0,
  statisticsEveryMs: 2000,
  chats: true,
  files: 'served',
  listingAfterMs: 0,
  heedsPause: true,
  shortBy: 0,
  holdAtByte: null,
  dropAtByte: null,
  drops: 'connection',
};
