import type { MachineRecord } from '#/api/machines';
import { translate } from '#/i18n/i18n';
import { buildMachinePickerOptions } from './connect/pickerOptions';
import { keepUnchanged } from './keepUnchanged';
import { canNotifyDevice, canWakeDevice, deviceKind } from './list/deviceKind';
import { formatLastSeen } from './list/lastSeen';
import { groupAndSortDevices } from './list/machineOrder';
import {
  markLocalSessionEnded,
  msUntilLocalGraceOver,
  withoutLocallyEndedBadge,
} from './localSessionEnd';
import { deviceDisplayName, resolveHostLabel } from './machineNames';
import { isHeaderStacked } from './screenLayout';

function machine(clientId: string, more: Partial<MachineRecord> = {}): MachineRecord {
  return {
    id: `id-${clientId}`,
    clientId,
    name: clientId,
    hostname: null,
    platform: 'windows',
    isOnline: false,
    lastSeenAt: null,
    beingControlled: false,
    clientStation: false,
    ...more,
  };
}

test.each([
  [{ deviceType: 'tablet', platform: 'android' }, 'tablet'],
  [{ platform: 'ios' }, 'phone'],
  [{ platform: 'android' }, 'phone'],
  [{ platform: 'linux' }, 'desktop'],
] as const)('a machine of %j is a %s', (what, kind) => {
  expect(deviceKind(what)).toBe(kind);
  expect([canWakeDevice(what), canNotifyDevice(what)]).toEqual([
    kind === 'desktop',
    kind !== 'desktop',
  ]);
});

test('machines are listed as people count, case and accents aside; equals keep their order', () => {
  const names = ['PC 10', 'école', 'PC 2', 'Ecole', '', 'pc 2'];
  const machines = names.map((name, at) => machine(String(at), { name, hostname: 'Zoo' }));
  const { offline, online } = groupAndSortDevices([
    ...machines,
    machine('9', { name: 'ZZ', isOnline: true }),
  ]);
  expect(offline.map(deviceDisplayName)).toEqual([
    'école',
    'Ecole',
    'PC 2',
    'pc 2',
    'PC 10',
    'Zoo',
  ]);
  expect(online).toHaveLength(1);
});

test('the picker offers all but this device, those online first', () => {
  const machines = [
    machine('1', { name: 'B' }),
    machine('2', { name: 'C', isOnline: true }),
    machine('3', { name: 'A' }),
    machine('4'),
  ];
  const options = buildMachinePickerOptions(machines, '4', { online: 'on', offline: 'off' });
  expect(options.map(({ a11yLabel }) => a11yLabel)).toEqual([
    'C · 2 · on',
    'A · 3 · off',
    'B · 1 · off',
  ]);
  expect(options[0]).toMatchObject({ code: '2', label: 'C · 2', isOnline: true });
  expect([resolveHostLabel(machines, '1'), resolveHostLabel(machines, '8')]).toEqual(['B', '8']);
});

test('a machine is not in session for six seconds after this device left it', () => {
  const controlled = [machine('1', { beingControlled: true })];
  const isShown = (now: number) => withoutLocallyEndedBadge(controlled, now)[0]?.beingControlled;
  markLocalSessionEnded('other', 8000);
  markLocalSessionEnded('1', 10_000);
  expect([msUntilLocalGraceOver(11_000), isShown(9000), isShown(15_999)]).toEqual([
    5000,
    false,
    false,
  ]);
  expect([isShown(16_000), msUntilLocalGraceOver(16_000)]).toEqual([true, 0]);
});

const MINUTE = 60_000;
test.each([
  [-MINUTE, 'just now'],
  [59_000, 'just now'],
  [59 * MINUTE, '59 min ago'],
  [90 * MINUTE, '1 h ago'],
  [47 * 60 * MINUTE, '1 d ago'],
])('a machine seen %i ms ago was seen %s', (ago, text) => {
  expect(formatLastSeen(new Date(1e12 - ago).toISOString(), translate, 1e12)).toBe(text);
});

test.each([
  [489, 1, true],
  [490, 1, false],
  [584, 1.5, true],
  [585, 3, false],
  [490, Number.NaN, false],
])('a window %i wide with font scale %d stacks its header: %s', (width, fontScale, stacked) => {
  expect(isHeaderStacked({ usableWidth: width - 40, fontScale })).toBe(stacked);
});

test('machines that did not change stay the same objects', () => {
  const before = [machine('1'), machine('2')];
  expect(keepUnchanged(before, [machine('1'), machine('2')])).toBe(before);
  const now = keepUnchanged(before, [machine('1'), machine('2', { isOnline: true })]);
  expect(now[0]).toBe(before[0]);
  expect(now[1]?.isOnline).toBe(true);
});
