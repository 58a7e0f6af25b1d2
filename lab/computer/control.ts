// What a test and a computer of the lab say to each other across their two processes.
import type { Answer } from './Admission.ts';
import type { MouseButton } from './desktop/Widget.ts';
import type { ComputerOptions } from './options.ts';
import type { Place } from './SignallingLink.ts';

/** What can be done to a computer: by somebody in front of it, or by chance. */
export type Order =
  | { name: 'look' }
  | { name: 'change'; options: Partial<ComputerOptions> }
  /** Answers one viewer who asked to come in, or all. */
  | { name: 'decide'; answer: Answer; viewerId?: string }
  | { name: 'chat'; text: string }
  | { name: 'copyText'; text: string }
  /** The person ends the sessions, and the viewers are told. */
  | { name: 'endSessions' }
  /** The viewers' connections break without a word. */
  | { name: 'dropViewers' }
  /** The process of one viewer's connection dies. */
  | { name: 'crashConnection'; viewerId: string }
  /** A file of this text, or of so many made-up bytes. */
  | { name: 'putFile'; path: string; content: string | number }
  | { name: 'examineFile'; path: string }
  | { name: 'goOffline' | 'goOnline' }
  | { name: 'lock' | 'unlock' | 'restart' };

export type Command =
  | { id: number; name: 'start'; place: Place; options: Partial<ComputerOptions> }
  | ({ id: number } & Order);

/** One message of a viewer: parsed where it is text, only its length where it is not. */
export interface Received {
  viewerId: string;
  channel: string;
  message: unknown;
}

export interface Viewer {
  viewerId: string;
  requesterEmail: string | null;
  unattended: boolean;
  guest: boolean;
  toolsOnly: boolean;
  connected: boolean;
  channels: string[];
  displayId: number;
  viewOnly: boolean;
  permLevel: string;
  safetyCode: string | null;
  /** What the viewer says of its microphone, and what really comes through it. */
  speaks: boolean;
  loudness: number;
}

/** One attempt to move a file; one that is resumed has another record under the same ID. */
export interface TransferRecord {
  id: string;
  /** As the viewer sees it. */
  direction: 'download' | 'upload';
  path: string;
  size: number;
  /** The byte at which it began, and up to which the computer has sent or confirmed. */
  from: number;
  bytes: number;
  state: 'running' | 'done' | 'cancelled' | 'failed' | 'interrupted';
  pausedBy: 'viewer' | null;
}

export type FileFacts = { size: number; sha256: string };

/** What can be seen on and in the computer at one moment. */
export interface Sight {
  /** 1 until it restarts for the first time. */
  starts: number;
  online: boolean;
  /** How many connections have died, each perhaps with what its viewer said last. */
  crashes: number;
  locked: boolean;
  blackScreen: boolean;
  /** Whom the displays name as looking on. */
  watermarks: string[];
  /** Viewers who wait to be let in. */
  asking: string[];
  viewers: Viewer[];
  clipboard: string;
  /** By the name of the field, button or list. */
  texts: Record<string, string>;
  presses: Record<string, { left: number; right: number; double: number }>;
  firstRows: Record<string, number>;
  /** Where each of them has its middle, in the pixels of its display. */
  places: Record<string, { displayId: number; x: number; y: number }>;
  pointer: { displayId: number; x: number; y: number };
  heldKeys: number[];
  heldButtons: MouseButton[];
  transfers: TransferRecord[];
  /** What it keeps of interrupted uploads. */
  partialFiles: { name: string; bytes: number }[];
}

export type Reply =
  | { id: number; sight: Sight; received: Received[]; file: FileFacts | null }
  | { id: number; error: string };
