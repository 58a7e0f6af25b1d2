import { type HostMessage, readHostMessage } from './hidMessages';
import {
  InstallRequester,
  InventoryRequester,
  ScriptRequester,
  TelemetryRequester,
} from './toolRequesters';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function line() {
  const sent: unknown[] = [];
  const channel = { isOpen: true };
  const send = (text: string) => {
    if (channel.isOpen) sent.push(JSON.parse(text));
    return channel.isOpen;
  };
  return { sent, channel, send };
}

function reply(fields: object): HostMessage {
  const message = readHostMessage(JSON.stringify(fields));
  if (!message) throw new Error('no message');
  return message;
}

const RECORDS =
  '#< CLIXML\r\n<Objs Version="1.1.0.1"><Obj S="progress"><MS><S N="Activity">Loading</S></MS></Obj>' +
  '<S S="Error">a &lt; b &amp;&amp; c_x000D__x000A_</S><S S="Error">_x005F_x000A_</S></Objs>';

test.each([
  ['plain text_x', 'plain text_x'],
  [RECORDS, 'a < b && c\r\n_x000A_'],
  [
    '#< CLIXML\r\n<Objs><S S="warning">slow</S><S S="Warning">full</S><S S="Error">bad</S><S S="warning">hot</S></Objs>',
    'WARNING: slow\nWARNING: full\nbad\nWARNING: hot\n',
  ],
  [`before\n${RECORDS.replace('</Objs>', '')}`, 'before\na < b && c\r\n_x000A_'],
  // Another PowerShell was started by the first, and the last text was cut short.
  [
    '#< CLIXML\r\n#< CLIXML\r\n<Objs><S S="Error">one_x000A_</S></Objs><Objs><S S="Error">tw',
    'one\ntw',
  ],
])('a script gives its errors and warnings as text (%#)', async (stderr, text) => {
  const { sent, send } = line();
  const scripts = new ScriptRequester(send);
  const result = scripts.request('powershell', 'Get-Date', 1000);
  expect(sent).toEqual([
    { type: 'run_approved_script', requestId: 'run-1', shell: 'powershell', script: 'Get-Date' },
  ]);
  scripts.handleMessage(reply({ type: 'run_script_result', requestId: 'run-1', stderr }));
  expect(await result).toEqual({ exit: -1, stdout: '', stderr: text });
});

test('replies find their requests in any order', async () => {
  const { send } = line();
  const scripts = new ScriptRequester(send);
  const results = ['1', '2'].map((script) => scripts.request('powershell', script, 1000));
  for (const exit of [2, 1]) {
    scripts.handleMessage(reply({ type: 'run_script_result', requestId: `run-${exit}`, exit }));
  }
  expect((await Promise.all(results)).map(({ exit }) => exit)).toEqual([1, 2]);
});

test('an installation says how it is to run', () => {
  const { sent, send } = line();
  const installs = new InstallRequester(send);
  void installs.request('host_file', 'C:\\a.msi');
  void installs.request('host_file_interactive', 'C:\\a.msi');
  const request = { type: 'install_app', packageId: 'C:\\a.msi', sha256: '' };
  expect(sent).toEqual([
    { ...request, requestId: 'install-1', source: 'host_file', mode: 'silent' },
    { ...request, requestId: 'install-2', source: 'host_file_interactive', mode: 'interactive' },
  ]);
});

test('a closed channel fails at once and uses the number up', async () => {
  const { sent, channel, send } = line();
  const inventories = new InventoryRequester(send);
  channel.isOpen = false;
  await expect(inventories.request()).rejects.toThrow(
    "Canal indisponible pour la requête d'inventaire.",
  );
  channel.isOpen = true;
  const result = inventories.request();
  expect(sent).toEqual([{ type: 'collect_inventory', requestId: 'inv-2' }]);
  inventories.handleMessage(reply({ type: 'inventory_report', requestId: 'inv-2', error: '' }));
  expect(await result).toBe('{}');
});

test('a request ends by the host, by time or with the session, and its late reply is still taken', async () => {
  const { send } = line();
  const telemetry = new TelemetryRequester(send);
  const ends = [
    'refused',
    'Délai dépassé pour la télémétrie de la machine hôte.',
    'Session terminée.',
  ];
  const result = (requestId: string, error?: string) =>
    reply({ type: 'telemetry_result', requestId, telemetry: 'fine', error });

  const refused = telemetry.request().catch(String);
  telemetry.handleMessage(result('tele-1', ends[0]));
  const late = telemetry.request().catch(String);
  jest.advanceTimersByTime(39_999);
  const cancelled = telemetry.request().catch(String);
  jest.advanceTimersByTime(1);
  telemetry.cancelAll();

  expect(await Promise.all([refused, late, cancelled])).toEqual(ends.map((end) => `Error: ${end}`));
  expect(jest.getTimerCount()).toBe(0);
  expect(telemetry.handleMessage(result('tele-2'))).toBe(true);
  expect(telemetry.handleMessage(reply({ type: 'chat', text: 'hi' }))).toBe(false);
});
