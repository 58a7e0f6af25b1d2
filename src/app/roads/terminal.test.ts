// A command line on a computer, through the whole app as Android loads it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { lastPeer } from '../../../tests/unit/native/nativeWebRtc';
import {
  connectToOffice,
  press,
  reconnectOffice,
  settle,
  signIn,
  startApp,
} from '../../../tests/unit/wholeApp';

holdClock();

// A phone's process has no title, and its navigator no user agent.
beforeAll(() => {
  Reflect.deleteProperty(process, 'title');
  Object.defineProperty(globalThis, 'navigator', { value: { product: 'ReactNative' } });
});

const base64 = (bytes: string | Buffer) => Buffer.from(bytes).toString('base64');
const shown = () => screen.getByRole('log').props.children;
const OPEN = { t: 'open', cols: 100, rows: 41 };

async function openTerminal() {
  await startApp();
  await signIn();
  const office = await connectToOffice();
  await press('More');
  await press('Terminal');
  const term = () => lastPeer().channel('term');
  const say = async (message: object) => {
    await act(() => term().say(message));
    await settle(100);
  };
  return {
    ...office,
    say,
    heard: () => term().heard(),
    print: (output: string | Buffer) => say({ t: 'data', d: base64(output) }),
  };
}

test('from the sign-in to a command, its output, the end of the shell and a new one', async () => {
  const office = await openTerminal();
  expect(office.heard()).toEqual([OPEN, { ...OPEN, t: 'rs' }]);

  const output = Buffer.from('\x1b[31mété\x1b[0m\r\nwrong\r\x1b[KC:\\>');
  await office.print(output.subarray(0, 6));
  await office.say({ t: 'data', d: '*' });
  await office.print(output.subarray(6));
  expect(shown()).toBe('été\nC:\\>');

  await fireEvent.changeText(screen.getByLabelText('Command… (Enter)'), 'é😀');
  await fireEvent(screen.getByLabelText('Command… (Enter)'), 'submitEditing');
  await press('Send');
  await press('↑');
  expect(office.heard()).toEqual(
    ['é😀', '\r', '\r', '\x1b[A'].map((typed) => ({ t: 'in', d: base64(typed) })),
  );

  await office.print(Array.from({ length: 400 }, (_, at) => `\r\n${at}`).join(''));
  expect(shown().split('\n')).toEqual(Array.from({ length: 300 }, (_, at) => `${at + 100}`));

  await office.say({ t: 'exit', code: 0 });
  expect(screen.getByText('Terminal session ended (0)')).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: '^C' })).toBeDisabled();
  await press('Reopen');
  expect([office.heard(), shown()]).toEqual([[{ t: 'close' }, OPEN], '']);
  await press('Close');
  expect(office.heard()).toEqual([{ t: 'close' }]);
});

test('what is typed and the keys beside it make one line, and pasted lines stay lines', async () => {
  const office = await openTerminal();
  office.heard();
  const field = screen.getByLabelText('Command… (Enter)');
  const backspace = () => fireEvent(field, 'keyPress', { nativeEvent: { key: 'Backspace' } });
  const keys = () => office.heard().map((message) => atob(String(Object(message).d)));
  await fireEvent.changeText(field, 'cd Doc');
  await backspace();
  await press('Tab');
  expect([keys(), field.props.value]).toEqual([['cd Doc\t'], '']);
  await backspace();
  expect(keys()).toEqual(['\x7f']);

  await fireEvent.changeText(field, 'dir');
  await press('^C');
  expect([keys(), field.props.value]).toEqual([['\x03'], 'dir']);
  await fireEvent.changeText(field, 'one\ntwo');
  await press('Send');
  expect(keys().join('')).toBe('one\rtwo\r');
});

test('a shell outlasts a moment without a link, and a new connection gets a new one', async () => {
  const office = await openTerminal();
  await office.print('before>');
  office.heard();
  await act(() => office.peer.become('disconnected'));
  await act(() => office.peer.become('connected'));
  await settle();
  expect(office.heard()).toEqual([]);

  await reconnectOffice();
  await office.print('after>');
  expect([office.heard(), shown()]).toEqual([[OPEN], 'before>\nafter>']);
});

test('a burst of output is drawn once, at its end, and one without end as it goes', async () => {
  const office = await openTerminal();
  const trickle = async (pieces: number) => {
    for (let piece = 0; piece < pieces; piece += 1) {
      await act(() =>
        lastPeer()
          .channel('term')
          .say({ t: 'data', d: base64('.') }),
      );
      await act(() => jest.advanceTimersByTimeAsync(2));
    }
  };
  await office.print('>');
  await trickle(10);
  expect(shown()).toBe('>');
  await act(() => jest.advanceTimersByTimeAsync(5));
  expect(shown()).toBe('>..........');
  await trickle(130);
  expect(shown().length).toBeGreaterThan(100);
  await settle(100);
});
