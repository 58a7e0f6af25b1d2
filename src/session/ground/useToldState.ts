// State that the remote device told. It stands until the control channel opens anew: the next
// connection begins without it, and the device says again what is so.
import { useEffect, useReducer } from 'react';

type Memory<Value> = { value: Value; initial: Value; isOld: boolean };
type Change<Value> = 'closed' | ((known: Value) => Value);

// The first news may come before the channel's opening is drawn, so it alone ends what is old.
function remember<Value>(memory: Memory<Value>, change: Change<Value>): Memory<Value> {
  if (change === 'closed') return { ...memory, value: current(memory), isOld: true };
  return { ...memory, value: change(current(memory)), isOld: false };
}

function current<Value>({ value, initial, isOld }: Memory<Value>): Value {
  return isOld ? initial : value;
}

export function useToldState<Value>(
  hidOpen: boolean,
  initial: Value,
): [value: Value, tell: (change: (known: Value) => Value) => void] {
  const [memory, change] = useReducer(remember<Value>, { value: initial, initial, isOld: false });

  useEffect(() => {
    if (!hidOpen) return;
    return () => change('closed');
  }, [hidOpen]);

  return [hidOpen ? current(memory) : memory.value, change];
}
