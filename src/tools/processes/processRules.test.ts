/*
 * Checks the pure functions that order, search and format what the process and service lists show,
 * and the two that decide on a service's startup types. Tables of cases share one assertion body,
 * and the service cases spread small overrides over one base entry. Times go in as plain numbers,
 * so no clock has to be held.
 */
import type { ServiceEntry } from '#/webrtc/channels/processesAndServices';
import {
  filterServices,
  formatBytes,
  showsStartupLock,
  sortProcesses,
  startupAttentesRestantes,
  startupChoices,
} from './processRules';

/**
 * Pids 1 and 3 tie on cpu, so they must keep their list order. By character code "écho" would come
 * after "zulu"; the collator puts it before.
 */
const processes = [
  { pid: 1, name: 'beta', cpu: 1, mem: 30 },
  { pid: 2, name: 'Alpha', cpu: 9, mem: 20 },
  { pid: 3, name: 'écho', cpu: 1, mem: 10 },
  { pid: 4, name: 'zulu', cpu: 0, mem: 40 },
];

test.each([
  ['cpu', false, [2, 1, 3, 4]],
  ['mem', true, [3, 2, 1, 4]],
  ['name', true, [2, 1, 3, 4]],
  ['name', false, [4, 3, 1, 2]],
] as const)('processes by %s, ascending %s', (by, ascending, pids) => {
  expect(sortProcesses(processes, by, ascending).map(({ pid }) => pid)).toEqual(pids);
});

const service: ServiceEntry = {
  name: 'Spooler',
  displayName: 'Print queue',
  status: 'Running',
  startType: 'Manual',
};

test.each([
  ['SPOOL', 1],
  ['queue', 1],
  ['fax', 0],
  ['', 1],
])('services that match "%s"', (query, count) => {
  expect(filterServices([service], query)).toHaveLength(count);
});

// A lock is shown only where the startup type could otherwise be edited, so three locked services
// still expect false.
test.each([
  ['an editable service', {}, {}, 3, false],
  ['a protected service', { startLocked: true }, {}, 0, true],
  ['a service of unknown type', { startType: 'Unknown' }, {}, 0, false],
  ['an old host', { startLocked: true }, { startupEditable: false }, 0, false],
  ['a viewer who only looks', { startLocked: true }, { viewOnly: true }, 0, false],
  ['a phone', {}, { hostIsAndroid: true }, 0, false],
])('startup types of %s', (_what, fields, given, choices, lock) => {
  const context = { startupEditable: true, viewOnly: false, hostIsAndroid: false, ...given };
  expect(startupChoices({ ...service, ...fields }, context)).toHaveLength(choices);
  expect(showsStartupLock({ ...service, ...fields }, context)).toBe(lock);
});

// At 130000 the older change has waited exactly the limit and drops out; the younger, at 129999,
// stays.
test('a startup change stops waiting after 130 seconds', () => {
  const old = { startup: 'manual', depuisMs: 0 } as const;
  const young = { startup: 'disabled', depuisMs: 1 } as const;
  expect(startupAttentesRestantes({ old, young }, 130_000)).toEqual({ young });
});

// Only GB keeps a decimal: 1500 is 1.5 thousand and rounds to 2 KB.
test.each([
  [999, '999 B'],
  [1500, '2 KB'],
  [2_400_000, '2 MB'],
  [1_500_000_000, '1.5 GB'],
])('%d bytes read %s', (bytes, text) => {
  expect(formatBytes(bytes)).toBe(text);
});
