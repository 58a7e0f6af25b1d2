import { act, screen } from '@testing-library/react-native';
import { asObject } from '#/common/json';
import { holdClock } from '../../../tests/unit/holdClock';
import { buttons, openTool, press, wait } from '../../../tests/unit/openTool';
import { InstallAppPanel } from './InstallAppPanel';

holdClock();

const entry = (name: string, extension?: string) => ({ name, path: `C:\\${name}`, extension });
const ITEMS = [
  entry('v10.exe', 'EXE'),
  entry('v9.exe.MSI', 'msi'),
  entry('v1.exe'),
  entry('v2.txt', 'txt'),
  { ...entry('vz'), is_directory: true },
];

async function openInstall() {
  const tool = await openTool((given) => <InstallAppPanel {...given} />);
  /** The way to answer the newest question for a listing. */
  const asked = () => {
    const { id } = asObject(tool.heard('file').at(-1)) ?? {};
    return (answer: object) => tool.say('file', { id, ...answer });
  };
  await asked()({ t: 'lsok', listing: { path: 'C:\\', items: ITEMS } });
  return { ...tool, asked };
}

test('offers folders and installers, of the folder that was asked for last', async () => {
  const tool = await openInstall();
  expect(buttons(/^v/).map(({ props }) => props['aria-label'] ?? props.accessibilityLabel)).toEqual(
    ['vz', 'v9.exe.MSI', 'v10.exe'],
  );
  expect(buttons('Parent folder')[0]).toBeDisabled();

  await press('vz');
  const answerLate = tool.asked();
  await press('Drives');
  await tool.asked()({ t: 'lserr', error: 'Access denied' });
  await answerLate({ t: 'lsok', listing: { path: 'C:\\vz', items: ITEMS } });
  expect(screen.getByText('Access denied')).toBeOnTheScreen();
  expect(buttons(/^v/)).toEqual([]);
});

test('nothing is installed while the service cannot be asked', async () => {
  const tool = await openInstall();
  tool.service.on('POST /app-install/authorize', 'unreachable');
  await press('v10.exe');
  await press('Install');
  expect(screen.getByText('Result — v10.exe')).toBeOnTheScreen();
  expect([tool.heard('hid'), tool.posted('/app-install/result')]).toEqual([[], []]);
});

test('an install during which the connection goes may still be running', async () => {
  const tool = await openInstall();
  tool.service.on('POST /app-install/authorize', { status: 204 });
  await press('v10.exe');
  await press('Install');
  await act(() => tool.channel('hid').close());
  await wait(60_000);
  expect(screen.getByText(/^No answer came\. This may have run/)).toBeOnTheScreen();
  expect(tool.posted('/app-install/result')).toMatchObject([{ packageId: 'C:\\v10.exe' }]);
  expect(tool.posted('/app-install/result')[0]).not.toHaveProperty('exit');
});

test('an install that fails behind a closed sheet is reported, and shown once', async () => {
  const tool = await openInstall();
  tool.service.on('POST /app-install/authorize', { status: 204 });
  await press('v9.exe.MSI');
  await press('Install');
  expect(tool.heard('hid')).toMatchObject([
    { packageId: 'C:\\v9.exe.MSI', sha256: '/qn /norestart' },
  ]);
  await tool.change({ visible: false });
  await tool.say('hid', { type: 'install_app_result', requestId: 'install-1', error: 'Disk full' });
  expect(tool.posted('/app-install/result')).toEqual([
    {
      source: 'host_file',
      packageId: 'C:\\v9.exe.MSI',
      exit: -1,
      machineClientId: '444555666',
      mode: 'silent',
    },
  ]);
  for (const shown of [1, 0]) {
    await tool.change({ visible: false });
    await tool.change({ visible: true });
    expect(screen.queryAllByText('Disk full')).toHaveLength(shown);
  }
});
