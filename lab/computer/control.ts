// What a test and a computer of the lab say to each other across their two processes.
import type { MouseButton } from './desktop/Widget.ts';
import type { ComputerAddress, ComputerOptions } from './options.ts';

export type Order =
  | { name: 'start'; address: ComputerAddress; options: Partial<ComputerOptions> }
  | { name: 'look' }
  | { name: 'change'; options: Partial<ComputerOptions> };

export type Command = Order & { id: number };

/** One message of a viewer: parsed where it is text, only its length where it is not. */
export interface Received {
  viewerId: string;
  channel: string;
  message: unknown;
}

/** What can be seen on and in the computer at one moment. */
export interface Sight {
  viewers: { viewerId: string; channels: string[]; displayId: number }[];
  /** What each text field holds, by the name of the field. */
  texts: Record<string, string>;
  /** Where each part of the desktop has its middle, in the pixels of its display. */
  places: Record<string, { displayId: number; x: number; y: number }>;
  pointer: { displayId: number; x: number; y: number };
  heldKeys: number[];
  heldButtons: MouseButton[];
}

export type Reply =
  { id: number; sight: Sight; received: Received[] } | { id: number; error: string };
