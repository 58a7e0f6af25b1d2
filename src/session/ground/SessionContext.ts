// What every part of the session screen shares: the connection, and the few things that all of them
// may do. A part listens to the client in an effect of its own; the screen connects once all of
// them do.
import { createContext, useContext } from 'react';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { ConnectionStatus } from '#/webrtc/CallbackSlots';
import type { HidInput, PermLevel } from '#/webrtc/channels/hidMessages';
import type { Viewport } from '../geometry/Viewport';
import type { Obstacle } from './obstacles';
import type { Panels } from './usePanels';
import type { Toasts } from './useToast';

/** The room that is taken from the picture, in points. What lies over the picture keeps clear of it. */
export type TakenRoom = {
  /** By the top bar alone; 0 while it is away. */
  topBar: number;
  /** By the phone's own bar, the top bar and the banners below it. */
  top: number;
  /** In the middle, by what stands below the banners. */
  notes: number;
  bottom: number;
};

export type Session = {
  hostId: string;
  /** The device's name where it is known, else its ID. */
  hostLabel: string;
  toolsOnly: boolean;
  /** Null until it is built. */
  client: BorrowedClient | null;
  /** This viewer's own ID, by which others know what it draws and asks for; empty until known. */
  viewerId: string;
  status: ConnectionStatus['status'];
  /** The control channel is open. */
  hidOpen: boolean;
  /** The remote computer shows its secure desktop, where it asks whether a program may do more. */
  secureDesktop: boolean;
  /** Text from the remote clipboard has just come to this device's own. */
  clipReceived: boolean;
  /** What keeps the viewer from acting on what it sees. */
  obstacle: Obstacle | null;
  /** The viewer keeps itself from it. */
  viewOnly: boolean;
  /** What the host was told that this viewer may do with files and clipboard. */
  permLevel: PermLevel;
  /** Both tell the host, and let go of what is held first. */
  setViewOnly: (on: boolean) => void;
  setPermLevel: (level: PermLevel) => void;
  /** Sends one input, unless the viewer only watches or the line is down; gives whether it left. */
  forwardHid: (input: HidInput) => boolean;
  showToast: Toasts['showToast'];
  hideToast: () => void;
  panels: Panels;
  /** Where the picture lies, and its zoom. */
  viewport: Viewport;
  bars: TakenRoom;
  setBarHeight: (bar: keyof TakenRoom, height: number) => void;
  /** Leaves the screen, which lets go of everything that is held and ends the session. */
  quit: () => void;
};

export const SessionContext = createContext<Session | null>(null);

export function useSession(): Session {
  const session = useContext(SessionContext);
  if (!session) throw new Error('useSession must be used within a session screen');
  return session;
}
