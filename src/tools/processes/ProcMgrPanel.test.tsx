import { act, screen } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { buttons, openTool, press, wait } from '../../../tests/unit/openTool';
import { ProcMgrPanel } from './ProcMgrPanel';

holdClock();

const PROCESSES = {
  t: 'procs',
  list: [
    { pid: 1, name: 'b.exe', cpu: 9, mem: 1e6 },
    null,
    { pid: 3, name: 7 },
    { pid: 2, name: 'a.exe', cpu: 'x', mem: 2e9 },
  ],
};
const running = { status: 'Running', startType: 'Automatic' };
const SERVICES = {
  t: 'svcs',
  caps: ['svc_startup'],
  list: [
    { ...running, name: 'Spooler', displayName: 'Print queue' },
    { ...running, name: 'Agent', stopLocked: true, restartLocked: true, startLocked: true },
  ],
};

async function openLists(tab: 'Processes' | 'Services' = 'Processes') {
  const onAction = jest.fn();
  const tool = await openTool((given) => (
    <ProcMgrPanel {...given} onAction={onAction} hostIsAndroid={false} />
  ));
  await tool.say('procs', PROCESSES);
  await press(tab);
  await tool.say('procs', SERVICES);
  tool.heard('procs');
  return { ...tool, onAction };
}

const names = () => screen.queryAllByText(/\.exe$/).map(({ props }) => props.children);

test('shows what can be read of a list, in the chosen order, and asks again while it shows', async () => {
  const tool = await openLists();
  expect(names()).toEqual(['a.exe', 'b.exe']);
  expect(screen.getByText('PID 2 · 0.0% · 2.0 GB')).toBeOnTheScreen();
  await press('CPU %');
  expect(names()).toEqual(['b.exe', 'a.exe']);
  await press('Name');
  expect(names()).toEqual(['a.exe', 'b.exe']);
  await press('Name ▲');
  expect(names()).toEqual(['b.exe', 'a.exe']);

  await wait(5000);
  await tool.say('procs', { t: 'error', for: 'list_procs', msg: 'Busy' });
  expect([tool.heard('procs'), names().length]).toEqual([[{ t: 'list_procs' }], 2]);
  await tool.change({ visible: false });
  await wait(10_000);
  expect(tool.heard('procs')).toEqual([]);
});

test('a new connection is asked at once, and the PIDs of the old one are gone', async () => {
  const tool = await openLists();
  await act(() => tool.channel('procs').emit('open'));
  expect([tool.heard('procs'), names()]).toEqual([[{ t: 'list_procs' }], []]);
  await tool.say('procs', { t: 'error', for: 'list_procs', msg: 'Busy' });
  expect(screen.getByText('Could not load list: Busy')).toBeOnTheScreen();
});

test.each([
  ['Processes', 'Terminate', { viewOnly: true }, { viewOnly: false }],
  ['Processes', 'Terminate', { isConnected: false }, { isConnected: true }],
  ['Services', 'Stop', { viewOnly: true }, { viewOnly: false }],
  ['Services', 'Restart', { isConnected: false }, { isConnected: true }],
] as const)('%s: the card of %s goes with %j, for good', async (tab, action, change, back) => {
  const tool = await openLists(tab);
  await press(action);
  expect(buttons('Confirm')).toHaveLength(1);
  await tool.change(change);
  expect(screen.queryAllByRole('button', { name: action, disabled: false })).toEqual([]);
  await tool.change(back);
  expect(buttons('Confirm')).toEqual([]);
});

test("a card outlasts a fresh list, but not one in which its PID is another program's", async () => {
  const tool = await openLists();
  await press('Terminate');
  await tool.say('procs', PROCESSES);
  expect(buttons('Confirm')).toHaveLength(1);
  await tool.say('procs', { t: 'procs', list: [{ pid: 1, name: 'unsaved work.exe' }] });
  expect(buttons('Confirm')).toEqual([]);
});

test('what the host confirms after the sheet was closed is still recorded and reported', async () => {
  const tool = await openLists('Services');
  await press('Startup, Automatic');
  await press('Disabled');
  await press('Confirm');
  expect(screen.getByText('Changing…')).toBeOnTheScreen();
  await tool.change({ visible: false });
  await tool.say('procs', { t: 'ok', for: 'svc_startup', target: 'Spooler', startup: 'disabled' });
  expect(tool.onAction.mock.calls).toEqual([
    [{ action: 'svc_startup', target: 'Spooler', ts: Date.now() }],
  ]);
  expect(tool.posted('/audit-logs/service-startup-changed')).toEqual([
    { serviceName: 'Spooler', previous: null, startup: 'disabled', machineClientId: '444555666' },
  ]);
  await tool.change({ visible: true });
  expect(buttons('Startup, Disabled')).toHaveLength(1);
});

test('what the host claims counts only for what was asked, and once', async () => {
  const tool = await openLists('Services');
  const claims = [
    { for: 'svc_startup', target: 'Spooler', startup: 'manual' },
    { for: 'svc_startup', target: 'Spooler', startup: 'disabled' },
    { for: 'svc', target: 'Spooler' },
    { for: 'kill', target: '1' },
  ];
  const claimAll = async () => {
    for (const claim of [...claims, ...claims]) await tool.say('procs', { t: 'ok', ...claim });
    return tool.onAction.mock.calls.splice(0).map(([{ action, target }]) => [action, target]);
  };
  expect(await claimAll()).toEqual([]);

  await press('Startup, Automatic');
  await press('Disabled');
  await press('Confirm');
  await press('Restart', 0);
  await press('Confirm');
  await press('Processes');
  await press('Terminate', -1);
  await press('Confirm');
  // An answer may still come over a line that was away.
  await tool.change({ isConnected: false });
  await tool.change({ isConnected: true });
  expect(await claimAll()).toEqual([
    ['svc_startup', 'Spooler'],
    ['svc', 'Spooler'],
    ['kill', '1'],
  ]);
  expect(tool.posted('/audit-logs/service-startup-changed')).toMatchObject([
    { serviceName: 'Spooler', startup: 'disabled' },
  ]);
});

test.each([
  [{ t: 'ok', for: 'svc', target: 'Spooler' }, 0],
  [{ t: 'ok', for: 'svc', target: 'Print queue (SPOOLER)' }, 0],
  [{ t: 'ok', for: 'svc' }, 0],
  [{ t: 'error', for: 'svc', msg: 'Access denied' }, 1],
])(
  'a restart shows until the host answers; %j is told to whoever opens the sheet later',
  async (answer, told) => {
    const tool = await openLists('Services');
    await press('Restart', 0);
    await press('Confirm');
    const changing = () => screen.queryAllByText('Changing…').length;
    await tool.say('procs', { t: 'ok', for: 'kill', target: 'Spooler' });
    expect(changing()).toBe(1);
    await tool.change({ visible: false });
    await tool.change({ visible: true });
    expect(changing()).toBe(1);

    await tool.change({ visible: false });
    await tool.say('procs', answer);
    await wait(60_000);
    await tool.change({ visible: true });
    expect([changing(), screen.queryAllByText('Access denied').length]).toEqual([0, told]);
    const done = tool.onAction.mock.calls.map(([{ target }]) => target);
    expect(done).toEqual(told ? [] : ['Spooler']);
    await wait(6000);
    expect(screen.queryByText('Access denied')).toBeNull();
  },
);

test('a refusal and a protected service say why, for six seconds', async () => {
  const tool = await openLists('Services');
  await press('Startup, Automatic');
  await press('Manual');
  await press('Confirm');
  await tool.say('procs', { t: 'error', for: 'svc_startup', msg: 'Access denied' });
  expect(screen.getByText('Access denied')).toBeOnTheScreen();
  expect(screen.queryByText('Changing…')).toBeNull();

  await wait(5000);
  await press(/cannot be stopped/);
  await wait(5999);
  expect([screen.queryAllByText(/cannot be stopped/).length, buttons('Confirm')]).toEqual([1, []]);
  await wait(1);
  expect(screen.queryByText(/cannot be stopped/)).toBeNull();
});
