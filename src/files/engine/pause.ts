// The rules of a pause. It belongs to the side that made it. A sender stops at once; a receiver can
// only ask, and knows that it was heard when the bytes stop coming.

type PauseOrigin = 'local' | 'remote';

export type PauseState = {
  stage: 'running' | 'pausing' | 'paused';
  origin: PauseOrigin | null;
  /** Ticks of the receiver's watchdog at which bytes still came, while "pausing". */
  ticks: number;
};

export type PauseEvent =
  | { t: 'request'; origin: PauseOrigin; immediate: boolean }
  | { t: 'release'; origin: PauseOrigin }
  | { t: 'tick'; bytesMoved: boolean };

type PauseStep = {
  state: PauseState;
  /** What the peer must be told. */
  notify?: 'pause' | 'resume';
  /** What the user must be told. */
  effect?: 'paused' | 'pending' | 'running' | 'unsupported';
};

export type PauseButtonKind = 'pause' | 'pausing' | 'resume' | 'waiting';

export const INITIAL_PAUSE_STATE: PauseState = { stage: 'running', origin: null, ticks: 0 };
const PAUSE_CONFIRM_TICKS = 3;

export function reducePause(state: PauseState, event: PauseEvent): PauseStep {
  switch (event.t) {
    case 'request':
      if (state.stage !== 'running') return { state };
      return {
        state: { stage: event.immediate ? 'paused' : 'pausing', origin: event.origin, ticks: 0 },
        notify: event.origin === 'local' ? 'pause' : undefined,
        effect: event.immediate ? 'paused' : 'pending',
      };
    case 'release':
      if (state.origin !== event.origin) return { state };
      return {
        state: INITIAL_PAUSE_STATE,
        notify: event.origin === 'local' ? 'resume' : undefined,
        effect: 'running',
      };
    case 'tick':
      if (state.stage !== 'pausing') return { state };
      if (!event.bytesMoved) {
        return { state: { ...state, stage: 'paused', ticks: 0 }, effect: 'paused' };
      }
      if (state.ticks + 1 < PAUSE_CONFIRM_TICKS) {
        return { state: { ...state, ticks: state.ticks + 1 } };
      }
      // On a slow line these may be the last bytes of a sender that did pause, and would for good.
      return { state: INITIAL_PAUSE_STATE, notify: 'resume', effect: 'unsupported' };
  }
}

export function isEffectivelyPaused(state: PauseState): boolean {
  return state.stage === 'paused';
}

export function isPausePending(state: PauseState): boolean {
  return state.stage === 'pausing';
}

export function canResume(state: PauseState): boolean {
  return state.origin === 'local';
}

export function pauseButtonKind(
  isActive: boolean,
  isPaused: boolean,
  mayRelease: boolean,
  isPending = false,
): PauseButtonKind | null {
  if (!isActive) return null;
  if (isPaused) return mayRelease ? 'resume' : 'waiting';
  return isPending ? 'pausing' : 'pause';
}
