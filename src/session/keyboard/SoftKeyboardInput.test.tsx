import { act, fireEvent, screen } from '@testing-library/react-native';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';

holdClock();

test('a keyboard that the last screen left open is put away', async () => {
  const hide = jest.spyOn(ScreenRecord, 'forceHideKeyboard');
  await openSession();
  expect(hide).toHaveBeenCalledTimes(1);
});

test('a composed line stays until it can leave', async () => {
  const session = await openSession();
  await session.letIn();
  await press('Keyboard');
  await press('Switch to typing with suggestions');
  const line = () => screen.getByLabelText('Type here, then send to the PC');
  await fireEvent.changeText(line(), 'a');
  // The channel of a link that is down still takes what it is given.
  await act(() => session.peer().become('disconnected'));
  await fireEvent(line(), 'submitEditing');
  expect([line().props.value, session.heard('hid')]).toEqual(['a', []]);

  await act(() => session.peer().become('connected'));
  await fireEvent(line(), 'submitEditing');
  expect(session.heard('hid')).toEqual([{ type: 'hid', kind: 'key_down', key: 'a' }]);
  expect(line().props.value).toBe('');
});

test('a line outlasts a prompt and another panel, and what is typed on meets neither', async () => {
  const session = await openSession();
  await session.letIn();
  await press('Keyboard');
  await press('Switch to typing with suggestions');
  const line = () => screen.getByLabelText('Type here, then send to the PC');
  await fireEvent.changeText(line(), 'Please con');
  session.heard();

  const type = (letter: string) =>
    fireEvent.changeText(screen.getByDisplayValue('\u00a0'), `\u00a0${letter}`);
  await session.say({ type: 'secure_active', active: true });
  for (const letter of 'firm') {
    await session.wait(300);
    await type(letter);
  }
  expect(session.heard('hid')).toEqual([]);
  // After a pause it is meant for the prompt.
  await session.wait(1000);
  await type('p');
  expect(session.heard('hid')).toEqual([{ type: 'hid', kind: 'key_down', key: 'p' }]);

  await session.say({ type: 'secure_active', active: false });
  expect(line().props.value).toBe('Please con');
  await press('More');
  await press('Keyboard');
  expect(line().props.value).toBe('Please con');
});

test('whoever goes to a secret field types at once, and the rest of a secret meets no line', async () => {
  const session = await openSession();
  await session.letIn();
  await press('Keyboard');
  await press('Switch to typing with suggestions');
  const line = () => screen.getByLabelText('Type here, then send to the PC');
  await fireEvent.changeText(line(), 'Dear Robin');
  await session.wait(1000);
  session.heard();

  await session.say({ type: 'input_secure', active: true });
  await fireEvent.changeText(screen.getByDisplayValue('\u00a0'), '\u00a0q');
  expect(session.heard('hid')).toEqual([{ type: 'hid', kind: 'key_down', key: 'q' }]);

  await session.say({ type: 'input_secure', active: false });
  await fireEvent.changeText(line(), 'Dear Robinu');
  await fireEvent(line(), 'submitEditing');
  expect([line().props.value, session.heard('hid')]).toEqual(['Dear Robin', []]);
  await session.wait(1000);
  // Some keyboards put the last word right as they send it.
  await act(() => {
    line().props.onChangeText('Hi');
    line().props.onSubmitEditing();
  });
  expect(session.heard('hid')).toEqual(
    [...'Hi'].map((key) => ({ type: 'hid', kind: 'key_down', key })),
  );
});
