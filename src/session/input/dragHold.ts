// A tap, then a touch held still: the left button goes down and stays down while the finger moves.

/** How soon after a tap the next touch must come. */
const DOUBLE_TAP_WINDOW_MS = 300;
/** How long that touch must rest. */
export const DRAG_HOLD_DELAY_MS = 140;

type DragHoldState = {
  /** "armed": the touch came soon enough and rests; "holding": the button is down. */
  phase: 'idle' | 'armed' | 'holding';
  lastTapEndAt: number | null;
  /** The current touch has pressed the button, so it is no click any more. */
  pressed: boolean;
};

export type DragHoldEvent =
  | { type: 'touchDown' | 'tapEnd'; ts: number }
  | { type: 'holdElapsed' | 'panActivated' | 'touchUp' };

export type DragHoldAction =
  'none' | 'armTimer' | 'cancelTimer' | 'mouseDown' | 'mouseUp' | 'skipClick';

export const INITIAL_DRAG_HOLD_STATE: DragHoldState = {
  phase: 'idle',
  lastTapEndAt: null,
  pressed: false,
};

type Step = { state: DragHoldState; action: DragHoldAction };

export function dragHoldStep(state: DragHoldState, event: DragHoldEvent): Step {
  const { phase, lastTapEndAt, pressed } = state;
  switch (event.type) {
    case 'tapEnd':
      return pressed
        ? { state: { ...state, lastTapEndAt: null }, action: 'skipClick' }
        : { state: { ...state, lastTapEndAt: event.ts }, action: 'none' };
    case 'touchDown': {
      const isSecond = lastTapEndAt !== null && event.ts - lastTapEndAt <= DOUBLE_TAP_WINDOW_MS;
      return isSecond
        ? { state: { ...INITIAL_DRAG_HOLD_STATE, phase: 'armed' }, action: 'armTimer' }
        : { state: INITIAL_DRAG_HOLD_STATE, action: 'none' };
    }
    case 'holdElapsed':
      if (phase !== 'armed') break;
      return { state: { ...state, phase: 'holding', pressed: true }, action: 'mouseDown' };
    case 'panActivated':
      if (phase !== 'armed') break;
      return { state: { ...state, phase: 'idle' }, action: 'cancelTimer' };
    case 'touchUp':
      if (phase === 'idle') break;
      return {
        state: { ...state, phase: 'idle' },
        action: phase === 'holding' ? 'mouseUp' : 'cancelTimer',
      };
  }
  return { state, action: 'none' };
}

/** A finger that holds the left button down does not ask for a right click. */
export function longPressAllowed({ phase }: DragHoldState): boolean {
  return phase !== 'holding';
}
