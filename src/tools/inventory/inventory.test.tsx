import { screen } from '@testing-library/react-native';
import { setStringAsync } from 'expo-clipboard';
import { Share } from 'react-native';
import { translate } from '#/i18n/i18n';
import { holdClock } from '../../../tests/unit/holdClock';
import { buttons, openTool, press, wait } from '../../../tests/unit/openTool';
import { InventoryPanel } from './InventoryPanel';
import { buildInventoryCsv } from './inventoryCsv';
import { formatDiskModel, parseInventoryReport } from './inventoryReport';
import { buildInventoryText } from './inventorySections';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn() }));
holdClock();

const read = (report: object) => parseInventoryReport(JSON.stringify(report));
const csvLines = (report: object) => buildInventoryCsv(read(report), translate).split('\r\n');

const REPORT = {
  collected_at: 'today',
  cpu: { model: 'Quick', cores: 4 },
  ram: { total_gb: 15.9, banks: [{ slot: 'A', size_gb: 16, speed_mhz: 3200 }] },
  disks: [
    {
      size_gb: 64,
      status: ' healthy ',
      volumes: [{ letter: 'C:', file_system: 'NTFS', free_gb: 1.5, size_gb: 60 }],
    },
  ],
  gpus: [{ name: 'Bright', vram_mb: 512, driver_version: '31' }],
  nics: [{ name: 'Wire', mac: '02:00', ipv4: '192.0.2.1', dhcp: true }],
  bios: { manufacturer: 'Maker', version: '1.2', motherboard: 'Board', serial: '' },
  software: [null, { name: 'Say "hi"', version: '2', publisher: 'Us' }, 'stray'],
  hotfixes: [{ id: 'KB1', installed: { odd: true } }],
  errors: ['No sensor', {}],
};

test('the text holds every section that there is, and nothing of what is malformed', () => {
  expect(buildInventoryText(read(REPORT), translate).split('\n\n')).toEqual([
    '=== Inventory today ===',
    '--- Processor ---\n  Model: Quick\n  Cores: 4\n  Threads: ',
    '--- RAM ---\n  Total: 15.9 GB\n  Module 1 (A): 16 GB @ 3200 MHz',
    '--- Disks ---\n  eMMC disk: 64 GB — status: Healthy\n    C: NTFS 1.5/60 GB free',
    '--- GPU ---\n  Bright: 512 MB, driver 31',
    '--- Network ---\n  Wire: 192.0.2.1 (02:00) DHCP',
    '--- BIOS / Motherboard ---\n  BIOS: Maker 1.2\n  Motherboard: Board',
    '--- Installed software (1) ---\n  Say "hi": 2 — Us',
    '--- Recent updates ---\n  KB1: ',
    '--- Warnings ---\n  Err 1: No sensor',
  ]);
  expect(buildInventoryText(read({ disks: {}, os: [] }), translate)).toBe('=== Inventory  ===');
});

test('the CSV has a line a value', () => {
  expect(csvLines({})).toEqual(['\uFEFF"Section","Key","Value"']);
  expect(csvLines(REPORT)).toEqual(
    expect.arrayContaining([
      '"RAM module 1","Speed (MHz)","3200"',
      '"Disk 1 Volume C:","Free (GB)","1.5"',
      '"GPU 1","VRAM (MB)","512"',
      '"NIC 1","DHCP","true"',
      '"Motherboard","Serial number",""',
      '"Software","Say ""hi""","2 (Us)"',
      '"Warning","Err 1","No sensor"',
    ]),
  );
});

test.each([
  ...['=cmd|calc', '+1+1', '-1+1', '@SUM(A1)', '\t=1'].map((name) => [name, `'${name}`]),
  ['a; =cmd|calc\n@b;c', "a;' =cmd|calc\n'@b;c"],
])('%j is no formula in the CSV', (name, harmless) => {
  expect(csvLines({ hotfixes: [{ id: name, installed: -1 }] })[1]).toBe(
    `"Hotfix","${harmless}","-1"`,
  );
});

test.each([
  ['{', 'Rapport d’inventaire illisible (JSON invalide).'],
  ['null', 'Rapport d’inventaire illisible (format inattendu).'],
  ['[]', 'Rapport d’inventaire illisible (format inattendu).'],
  ['{"__truncated":true}', 'Rapport d’inventaire trop volumineux — tronqué côté hôte.'],
])('%s is no report', (text, why) => {
  expect(() => parseInventoryReport(text)).toThrow(why);
});

test.each([
  [' Generic MMC Card ', 'eMMC'],
  ['VID:45 DA4064', 'eMMC (VID:45 DA4064)'],
  [' Video disk ', 'Video disk'],
])('the disk %j is called %j', (model, name) => {
  expect(formatDiskModel(model, 'eMMC')).toBe(name);
});

test('a report can be copied and shared after the next one failed; only a copy that worked says so', async () => {
  const share = jest.spyOn(Share, 'share').mockRejectedValue(new Error('No app'));
  const tool = await openTool((given) => <InventoryPanel {...given} />);
  await press('Collect inventory');
  await tool.say('hid', {
    type: 'inventory_report',
    requestId: 'inv-1',
    data: JSON.stringify(REPORT),
  });
  expect(screen.getByText('64 GB — Healthy')).toBeOnTheScreen();
  await press('Refresh');
  await tool.say('hid', { type: 'inventory_report', requestId: 'inv-2', error: 'Too busy' });
  expect(screen.getByText('Too busy')).toBeOnTheScreen();

  await press('Export CSV');
  expect(share).toHaveBeenCalledWith({ message: csvLines(REPORT).join('\r\n') });
  jest
    .mocked(setStringAsync)
    .mockResolvedValueOnce(false)
    .mockRejectedValueOnce(new Error('No'))
    .mockResolvedValue(true);
  for (const copied of [0, 0, 1]) {
    await press('Copy');
    expect(buttons('Copied!')).toHaveLength(copied);
  }
  await wait(2000);
  expect(buttons('Copied!')).toEqual([]);
});
