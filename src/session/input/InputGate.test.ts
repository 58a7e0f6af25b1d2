import type { HidInput } from '#/webrtc/channels/hidMessages';
import { holdClock } from '../../../tests/unit/holdClock';
import { InputGate } from './InputGate';

const CTRL: HidInput = { kind: 'key_down', keyCode: 17 };
const CTRL_UP: HidInput = { kind: 'key_up', keyCode: 17 };
const PRESS: HidInput = { kind: 'mouse_down', button: 'Left' };
const LIFT: HidInput = { kind: 'mouse_up', button: 'Left' };

holdClock();

function gate() {
  const sent: HidInput[] = [];
  const line = { isUp: true };
  const made = new InputGate({ send: (input) => sent.push(input), carries: () => line.isUp });
  made.setStatus('connected');
  made.setOpen(true);
  return { gate: made, sent, line };
}

test('whoever only watches lets go of everything first, and then sends nothing', () => {
  const { gate: input, sent } = gate();
  for (const event of [CTRL, CTRL, PRESS]) input.forward(event);
  sent.splice(0);
  input.setViewOnly(true);
  expect(sent.splice(0)).toEqual([CTRL_UP, LIFT]);
  input.forward(CTRL_UP);
  input.releaseAll();
  expect(sent).toEqual([]);
  input.setViewOnly(false);
  input.forward({ kind: 'key_down', key: 'a' });
  expect(sent).toHaveLength(1);
});

test('while the line is down, what is held can be let go, and nothing else is kept for later', () => {
  const { gate: input, sent, line } = gate();
  input.forward(CTRL);
  line.isUp = false;
  sent.splice(0);
  const WHEEL: HidInput = { kind: 'mouse_wheel', delta: 120 };
  const left = [PRESS, LIFT, WHEEL, { kind: 'key_down', key: 'y' } as const, CTRL_UP].map(
    input.forward,
  );
  expect(left).toEqual([false, false, false, false, true]);
  expect(sent).toEqual([CTRL_UP]);
  // The release of a press that was kept back could choose what lies under the pointer by now.
  line.isUp = true;
  input.forward(LIFT);
  expect(sent).toEqual([CTRL_UP]);
});

test('what was down when the channel closed is released when it opens again', () => {
  const { gate: input, sent } = gate();
  input.forward(CTRL);
  input.forward(PRESS);
  input.forward(LIFT);
  input.setOpen(false);
  input.forward(CTRL_UP);
  sent.splice(0);
  input.setOpen(true);
  expect(sent).toEqual([CTRL_UP]);
});

test.each([
  ['just before the loss showed', 500, 5000, [LIFT]],
  ['long before', 500, 60_000, []],
  ['in one go with its press', 0, 5000, []],
])('the next channel and a button that was let go %s', (_when, heldMs, beforeLossMs, again) => {
  const { gate: input, sent } = gate();
  input.forward(PRESS);
  jest.advanceTimersByTime(heldMs);
  input.forward(LIFT);
  jest.advanceTimersByTime(beforeLossMs);
  input.setStatus('reconnecting');
  jest.advanceTimersByTime(120_000);
  input.setOpen(false);
  sent.splice(0);
  input.setStatus('connected');
  input.setOpen(true);
  expect(sent).toEqual(again);
});

test('nothing leaves a session that is over, though its channel is still there', () => {
  const { gate: input, sent } = gate();
  input.setStatus('failed');
  input.forward({ kind: 'approve_uac' });
  expect(sent).toEqual([]);
});
