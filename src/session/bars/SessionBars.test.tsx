import { act, screen } from '@testing-library/react-native';
import { setAppActive } from '../../../tests/unit/appState';
import { layOut, spreadFingers } from '../../../tests/unit/hands';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';

jest.mock('#/platform/device/appState', () => jest.requireActual('../../../tests/unit/appState'));

holdClock();

const WINDOWS = { type: 'host_info', platform: 'windows' };
const PHONE = { type: 'host_info', platform: 'android' };
const REMOTE_TOOLS = [
  'Stats',
  'Terminal',
  'Processes & services',
  'Scripts',
  'Install',
  'Inventory',
];

const tools = () => screen.getAllByRole('button').map(({ props }) => props.accessibilityLabel);

test.each([
  ['a computer', [WINDOWS], [...REMOTE_TOOLS, 'Safety code'], ['Flashlight', 'Restart', 'Unlock']],
  [
    'a phone with a flashlight',
    [PHONE, { type: 'torch_state', on: false, available: true }],
    ['Flashlight', 'Quality', 'Chat'],
    ['System', ...REMOTE_TOOLS],
  ],
  [
    'a computer that comes back by itself',
    [WINDOWS, { type: 'reboot_capable', capable: true }],
    ['Restart'],
    ['Safety code'],
  ],
  [
    'a computer at its sign-in screen',
    [WINDOWS, { type: 'prelogin_host' }],
    ['Unlock', ...REMOTE_TOOLS],
    ['Restart', 'Keyboard'],
  ],
  [
    'a host that lets nobody act',
    [WINDOWS, { type: 'posture_state', viewOnly: true }],
    ['View only'],
    ['Restrict'],
  ],
])('%s gets its tools', async (_what, words, offered, absent) => {
  const session = await openSession();
  await session.letIn(...words);
  await press('More');
  expect(tools()).toEqual(expect.arrayContaining(offered));
  for (const tool of absent) expect(tools()).not.toContain(tool);
});

test('a tool that has to wait for the sign-in is announced as disabled', async () => {
  const session = await openSession();
  await session.letIn(WINDOWS);
  const system = () => screen.getByRole('button', { name: 'System' });
  expect(system()).toBeEnabled();
  await session.say({ type: 'prelogin_host' });
  expect(system()).toBeDisabled();
});

test('a key that is held stays in sight when its panel closes, and is let go in the background', async () => {
  const session = await openSession();
  await session.letIn(WINDOWS);
  await press('System');
  await press('Ctrl');
  await press('System');
  const system = () => screen.getByRole('button', { name: 'System' });
  expect(system()).toHaveTextContent(/Ctrl$/);
  expect(system()).toBeSelected();
  await press('Hide toolbars');
  expect(screen.getByText('Ctrl')).toBeTruthy();
  await press('Show toolbars');
  session.heard();
  await act(() => setAppActive(false));
  expect(session.heard('hid')).toEqual([{ type: 'hid', kind: 'key_up', keyCode: 17 }]);
  expect(system()).toHaveTextContent(/System$/);
  await act(() => setAppActive(true));
});

test.each([
  ['Keyboard', 'Suggestions', 'is locked', [WINDOWS, { type: 'prelogin_host' }]],
  ['System', 'Shortcuts', 'is locked', [WINDOWS, { type: 'prelogin_host' }]],
  [
    'System',
    'Shortcuts',
    'turns out to be a phone',
    [PHONE, { type: 'control_state', available: true }],
  ],
])(
  'what %s opened closes by itself (%s) when the host %s',
  async (button, content, _when, words) => {
    const session = await openSession();
    await press(button);
    expect(screen.getByText(content)).toBeTruthy();
    await session.letIn(...words);
    expect(screen.queryByText(content)).toBeNull();
  },
);

const asItIs = async () => undefined;
const magnify = async () => (await spreadFingers()).lift();
const fill = async () => {
  await press('More');
  await press('Fit');
};

test.each([
  ['upright, whose upper field it would cover,', 1080, 2400, asItIs, 0],
  ['lying, with black above it,', 1920, 1080, asItIs, 1],
  ['lying, and magnified up to it,', 1920, 1080, magnify, 0],
  ['lying, and fills the screen,', 1920, 1080, fill, 0],
])('over a picture that is %s the keyboard leaves so much of the status', async (...given) => {
  const [, width, height, change, left] = given;
  const session = await openSession();
  await session.letIn(PHONE, { type: 'screen_info', width, height });
  await layOut();
  await change();
  const status = () => screen.queryAllByText(/^Connected to /).length;
  expect(status()).toBe(1);
  await press('Keyboard');
  expect(status()).toBe(left);
  await press('Keyboard');
  expect(status()).toBe(1);
});

test("the link's figures are there again when the keyboard has gone", async () => {
  const session = await openSession();
  await session.letIn(PHONE, { type: 'screen_info', width: 1080, height: 2400 });
  await layOut();
  await session.wait(2000);
  await press('Quality green');
  const figures = () => screen.queryByText('50ms') !== null;
  expect(figures()).toBe(true);
  await press('Keyboard');
  expect(figures()).toBe(false);
  await press('Keyboard');
  expect(figures()).toBe(true);
});

test('one panel shows at a time, and none while the bars are put away', async () => {
  const session = await openSession();
  await session.letIn(WINDOWS);
  await press('System');
  await press('More');
  expect(screen.queryByText('Shortcuts')).toBeNull();
  await press('Display');
  expect(screen.getByText('Detecting displays…')).toBeTruthy();
  expect(tools()).not.toContain('Chat');
  const list = [
    { id: 3, width: 1920, height: 1080, is_primary: false },
    { id: 7, width: 800, height: 600, is_primary: true },
  ];
  session.heard();
  await session.say({ type: 'displays', list, currentId: 3 });
  await press('2 · 800×600 ★');
  const choice = [{ type: 'select_display', displayId: 7 }];
  expect(session.heard('select_display')).toEqual(choice);
  await press('Hide toolbars');
  expect(tools()).toEqual(['Show toolbars']);

  // A new connection begins with the first display, and may not have the one that was looked at.
  await session.reopen();
  await session.say({ type: 'displays', list: list.slice(0, 1), currentId: 3 });
  expect(session.heard('select_display')).toEqual([]);
  for (const _again of list) await session.say({ type: 'displays', list, currentId: 3 });
  expect(session.heard('select_display')).toEqual(choice);
});

test('a new connection begins without what only the last one knew', async () => {
  const session = await openSession();
  await session.letIn(
    WINDOWS,
    { type: 'session_locked', preloginAvailable: false },
    { type: 'black_screen', on: true },
  );
  const notices = [
    'Host screen hidden',
    "Computer locked. Control resumes once it's unlocked on site.",
  ];
  const shown = () => notices.map((notice) => screen.queryByText(notice) !== null);
  await session.wait();
  expect(shown()).toEqual([true, true]);
  await session.drop();
  expect(shown()).toEqual([true, true]);
  await session.reopen();
  expect(shown()).toEqual([false, false]);
  await session.drop();
  expect(shown()).toEqual([false, false]);
  await session.reopen();
  // Hosts that say it again are heard once only.
  await session.say({ type: 'session_locked', preloginAvailable: false });
  expect(shown()).toEqual([false, false]);
  expect(session.heard('list_displays')).toHaveLength(1);
});

test.each([
  ['unsupported', "The remote device doesn't support the black screen.", 0],
  ['denied', null, 1],
])('a black screen that is %s', async (error, answer, asks) => {
  const session = await openSession();
  await session.letIn(WINDOWS);
  await session.say({ type: 'black_screen', on: false, error });
  await session.wait(5000);
  session.heard();
  await press('More');
  await press('Black screen');
  expect(session.heard('black_screen')).toHaveLength(asks);
  if (answer) expect(screen.getByText(answer)).toBeTruthy();
});
