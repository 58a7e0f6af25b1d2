// What serves a viewer's channels knows this much of the computer, and of that viewer's session.
import type { Machine } from '../Machine.ts';
import type { ComputerOptions } from '../options.ts';
import type { ConnectionRequest } from '../SignallingLink.ts';
import type { PermLevel, QualityLevel } from './hidMessages.ts';

export type HostMessage = { type: string } & Record<string, unknown>;

export interface Posture {
  viewOnly: boolean;
  permLevel: PermLevel;
}

export interface Host {
  readonly clientId: string;
  readonly options: ComputerOptions;
  readonly machine: Machine;
  readonly atSignIn: boolean;
  readonly blackScreen: boolean;
  blacken(on: boolean): void;
  lock(): Promise<void>;
  unlock(): Promise<void>;
  restart(): Promise<void>;
}

export interface Visit {
  readonly request: ConnectionRequest;
  readonly posture: Posture;
  readonly displayId: number;
  readonly mayUseClipboard: boolean;
  speaks: boolean;
  qualityLevel: QualityLevel;
  setPosture(change: Partial<Posture>): void;
  look(displayId: number): void;
  bytesASecond(): number;
  say(message: HostMessage): void;
  sayDisplay(): void;
  sayDisplays(): void;
  sayPosture(): void;
  /** Its connection breaks, without a word. */
  crash(): void;
}
