// What the bars ask of the remote machine, and what they say when it could not be asked.
import { act, screen } from '@testing-library/react-native';
import { getStringAsync, setStringAsync } from 'expo-clipboard';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';
import { HOST } from '../../../tests/unit/startClient';

jest.mock('expo-clipboard', () => ({ getStringAsync: jest.fn(), setStringAsync: jest.fn() }));

holdClock();

async function connected(...words: Parameters<Awaited<ReturnType<typeof openSession>>['say']>) {
  const session = await openSession();
  await session.letIn({ type: 'host_info', platform: 'windows' }, ...words);
  session.heard();
  return session;
}

test.each([
  ['hello', 'connected', "Sent to the remote computer's clipboard — paste with Ctrl+V", 1],
  // The channel of a line that is down still takes what it is given.
  ['hello', 'disconnected', 'Connection error. Check your network.', 0],
  ['', 'connected', "The phone's clipboard is empty", 0],
  [new Error('denied'), 'connected', 'Could not read the clipboard', 0],
])('pasting %p over a line that is %s', async (clipboard, line, notice, sent) => {
  jest.mocked(getStringAsync).mockImplementation(async () => {
    if (clipboard instanceof Error) throw clipboard;
    return clipboard;
  });
  const session = await connected();
  await act(() => session.peer().become(line));
  await press('More');
  await press('Paste');
  expect(screen.getByText(notice)).toBeTruthy();
  expect(session.heard('clipboard')).toHaveLength(sent);
});

test('a restricted viewer is told why nothing is pasted', async () => {
  jest.mocked(getStringAsync).mockClear();
  await connected({ type: 'posture_state', permLevel: 'no_files_clipboard' });
  await press('More');
  await press('Paste');
  expect(screen.getByText('Clipboard disabled by your restricted mode')).toBeTruthy();
  expect(getStringAsync).not.toHaveBeenCalled();
});

test('a text from the remote clipboard is announced once this device has it', async () => {
  const session = await connected();
  const sign = () => screen.queryByText('Clipboard received') !== null;
  const copy = async () => {
    await session.say({ type: 'clipboard', text: 'Serial 4711' });
    return sign();
  };
  jest.mocked(setStringAsync).mockRejectedValueOnce(new Error('not in front'));
  expect(await copy()).toBe(false);
  jest.mocked(setStringAsync).mockResolvedValueOnce(false);
  expect(await copy()).toBe(false);
  jest.mocked(setStringAsync).mockResolvedValueOnce(true);
  expect(await copy()).toBe(true);
  await session.wait(2000);
  expect(sign()).toBe(false);
});

test('a restart is confirmed, asked for, and announced while it is on its way', async () => {
  const session = await connected(
    { type: 'reboot_capable', capable: true },
    { type: 'host_auto_login', enabled: false },
  );
  const notice = () => screen.queryByText(/^Restart requested/);
  const ask = async () => {
    await press('More');
    await press('Restart');
  };
  await ask();
  expect(screen.getByText(/someone on site will have to sign in/)).toBeTruthy();
  await press('Cancel');
  expect(session.heard('reboot')).toEqual([]);

  await ask();
  await press('Restart');
  expect(session.heard('reboot')).toEqual([{ type: 'reboot', safeMode: false }]);
  expect(notice()).toBeTruthy();
  await session.wait(12_000);
  expect(notice()).toBeNull();

  await ask();
  await act(() => session.peer().become('disconnected'));
  await press('Restart');
  expect(session.heard('reboot')).toEqual([]);
  expect(notice()).toBeNull();
  expect(screen.getByText('Connection error. Check your network.')).toBeTruthy();
});

test('the question of a restart does not come back with a session that had given up', async () => {
  const session = await connected({ type: 'reboot_capable', capable: true });
  await press('More');
  await press('Restart');
  const isAsking = () => screen.queryByText('Restart the remote device?') !== null;
  expect(isAsking()).toBe(true);
  await session.drop();
  await session.wait(5 * 60_000);
  expect(isAsking()).toBe(false);
  await session.signal('host:superseded', { clientId: HOST });
  await session.wait(1000);
  await act(() => session.answer());
  expect(screen.getByText(/^Connected to/)).toBeTruthy();
  expect(isAsking()).toBe(false);
});

test('a shortcut that could not leave says so, and its panel stays', async () => {
  const session = await connected();
  await press('System');
  await act(() => session.peer().become('disconnected'));
  await press('Alt+F4');
  expect(session.heard('hid')).toEqual([]);
  expect(screen.getByText('Connection error. Check your network.')).toBeTruthy();
  await act(() => session.peer().become('connected'));
  await press('Alt+F4');
  expect(session.heard('hid')).toHaveLength(4);
  expect(screen.queryByRole('button', { name: 'Alt+F4' })).toBeNull();
});

test('a program that asks for an administrator is answered, once the viewer is sure', async () => {
  const session = await connected();
  expect(screen.queryByRole('button', { name: 'Approve UAC' })).toBeNull();
  await session.say({ type: 'secure_active', active: true });
  await press('Hide toolbars');
  await press('Approve UAC');
  await session.say({ type: 'secure_active', active: true });
  expect(session.heard('hid')).toEqual([]);
  await press('Approve');
  await press('Decline UAC');
  expect(session.heard('hid')).toEqual([
    { type: 'hid', kind: 'approve_uac' },
    { type: 'hid', kind: 'decline_uac' },
  ]);
  await session.say({ type: 'posture_state', viewOnly: true });
  expect(screen.queryByRole('button', { name: /UAC$/ })).toBeNull();
  await session.say({ type: 'approve_uac_result', ok: false, reason: 'prompt_hidden' });
  expect(screen.getByText(/minimized in the host's taskbar/)).toBeTruthy();
});

type Connected = Awaited<ReturnType<typeof connected>>;
const PROMPT = { type: 'secure_active', active: true };

test.each<[string, (session: Connected) => Promise<void>]>([
  ['another takes its place', (session) => session.say({ ...PROMPT, active: false }, PROMPT)],
  ['the connection is lost', (session) => session.drop()],
  ['the host ends the session', (session) => session.say({ type: 'session_ended_by_host' })],
])('the question goes with its prompt when %s', async (_why, happen) => {
  const session = await connected(PROMPT);
  await press('Approve UAC');
  await happen(session);
  expect(screen.queryByRole('button', { name: 'Approve' })).toBeNull();
  expect(session.heard('hid')).toEqual([]);
});
