/*
 * Plays the chat through a whole session: the other end says things over the connection, presses
 * and typing go through the rendered screen, and the outcome is read from the screen or from what
 * the other end heard. Each test begins with connected() and opens the chat by its buttons, More
 * and then Chat. The clock is held, so that a message's time can be foretold.
 */
import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';

holdClock();

/**
 * Looked up anew at each call, so that a check after an update sees the current props.
 */
const line = () => screen.getByLabelText('Write a message…');
const sendButton = () => screen.getByRole('button', { name: 'Send' });

async function connected() {
  const session = await openSession();
  await session.letIn({ type: 'host_info', platform: 'windows' });
  return session;
}

test('messages that come unseen are counted until the chat opens', async () => {
  // Built from local parts, as the chat's clock reads local hours, so the result is the same in
  // any time zone. Hour and minute both need padding.
  jest.setSystemTime(new Date(2026, 0, 5, 9, 5));
  const session = await connected();
  await session.say({ type: 'chat', text: 'Hello' }, { type: 'chat', text: 'Anybody there?' });
  // Finds a digit inside the named button, and gives null when it wears no count.
  const badge = (tool = 'Chat') =>
    within(screen.getByRole('button', { name: tool })).queryByText(/\d/);
  // The closed panel that holds the chat wears its badge.
  expect(badge('More')).toHaveTextContent('2');
  await press('More');
  expect(badge('More')).toBeNull();
  expect(badge()).toHaveTextContent('2');

  await press('Chat');
  expect(screen.getAllByText('09:05')).toHaveLength(2);
  // This one arrives while the chat is open and counts as seen at once, so no badge is left after
  // closing.
  await session.say({ type: 'chat', text: 'Ah, good' });
  await press('Close');
  await press('More');
  expect(badge()).toBeNull();

  // Nor does a sheet hide it that covers both.
  await press('Scripts');
  // Of four entries three were seen, which leaves one for the label.
  await session.say({ type: 'chat', text: 'Please stop' });
  expect(screen.getByLabelText('Chat, 1')).toBeOnTheScreen();
});

test('a text stays in its line until it has left', async () => {
  const session = await connected();
  await press('More');
  await press('Chat');
  // Nothing but white space is trimmed to an empty text, which can't be sent.
  await fireEvent.changeText(line(), ' \n ');
  expect(sendButton()).toBeDisabled();

  await fireEvent.changeText(line(), ' Switch it off, please ');
  // A channel that is closing takes no message. The draft must survive that untouched, with the
  // spaces at its ends.
  session.peer().channel('hid').readyState = 'closing';
  await press('Send');
  expect(screen.getByText('Connection error. Check your network.')).toBeTruthy();
  expect(line().props.value).toBe(' Switch it off, please ');

  session.peer().channel('hid').readyState = 'open';
  await press('Send');
  // One message, not two: the failed attempt was not kept to be sent later. It leaves trimmed.
  expect(session.heard('chat')).toEqual([{ type: 'chat', text: 'Switch it off, please' }]);
  expect(screen.getByText('Switch it off, please')).toBeTruthy();
  expect(screen.queryByText('Connection error. Check your network.')).toBeNull();
  expect(line().props.value).toBe('');
});

test('with a keyboard attached, Enter sends', async () => {
  const session = await connected();
  await press('More');
  await press('Chat');
  // On the phone's own it begins a new line.
  expect(line().props.submitBehavior).toBeUndefined();
  // Tells the app, as the phone's native side would, that a keyboard was attached while the chat
  // is already open.
  await act(() =>
    DeviceEventEmitter.emit('ZQRHardwareInputDevices', { hasKeyboard: true, hasMouse: false }),
  );
  await fireEvent.changeText(line(), 'One moment');
  expect(line().props.submitBehavior).toBe('submit');
  await fireEvent(line(), 'submitEditing');
  expect(session.heard('chat')).toEqual([{ type: 'chat', text: 'One moment' }]);
});

test('without a connection the draft can only be read', async () => {
  const session = await connected();
  await press('More');
  await press('Chat');
  await fireEvent.changeText(line(), 'One moment');
  await session.signal('session:terminated', {});
  // In the top bar, which the chat hides, and in the chat.
  expect(screen.getAllByText('Session ended')).toHaveLength(2);
  expect(line().props).toMatchObject({ value: 'One moment', editable: false });
  expect(sendButton()).toBeDisabled();
});

test('a long chat draws its latest lines, and earlier ones for whoever scrolls up to them', async () => {
  const session = await connected();
  await press('More');
  await press('Chat');
  await session.say(
    ...Array.from({ length: 100 }, (_, n) => ({ type: 'chat', text: `line ${n}` })),
  );
  const drawn = () => screen.getAllByText(/^line /).length;
  expect(drawn()).toBe(40);
  // Two steps, because only a move upwards counts: the first puts the list at 2000, and the
  // second, to 100, is both higher and within 300 of the top. That draws a second page of 40.
  for (const y of [2000, 100]) {
    await fireEvent.scroll(screen.getByTestId('chat lines'), {
      nativeEvent: { contentOffset: { y }, contentSize: { height: 2600 } },
    });
  }
  expect(drawn()).toBe(80);
  // A new line changes the count for which the earlier page was asked, so the list falls back to
  // one page.
  await session.say({ type: 'chat', text: 'line 100' });
  expect(drawn()).toBe(40);
});
