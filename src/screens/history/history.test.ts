import { bothNotes } from './device/bothNotes';
import { buildTimeline, deviceHeading } from './device/timeline';
import type { SessionHistoryEntry } from './historyApi';
import {
  formatDuration,
  formatSessionRange,
  sessionViewerDeviceLabel,
  sessionViewerIdentity,
} from './historyTexts';
import { filterSessions, sortSessions, totalDurationSeconds } from './sessions/sessionRules';

const local = (day: number, hour: number) => new Date(2026, 2, day, hour, 5).toISOString();
const session = (id: string, more: Partial<SessionHistoryEntry> = {}): SessionHistoryEntry => ({
  id,
  machineClientId: '123456789',
  machineName: null,
  startedAt: local(1, 9),
  endedAt: null,
  durationSeconds: null,
  reason: null,
  viewerEmail: null,
  viewerEmailSource: null,
  viewerUserId: null,
  viewerDevice: null,
  ...more,
});
const ids = (records: readonly { id: string }[]) => records.map(({ id }) => id).join(' ');

test.each([
  [0, '0s'],
  [59.9, '59s'],
  [60, '1min'],
  [61, '1min01'],
  [3599, '59min59'],
  [3600, '1h'],
  [3659, '1h'],
  [3690, '1h01'],
  [86_400, '24h'],
  [-1, '—'],
  [Number.NaN, '—'],
  [null, '—'],
])('%p seconds read %s', (seconds, text) => expect(formatDuration(seconds)).toBe(text));

test.each([
  [local(1, 9), local(1, 17), '1 Mar 2026, 09:05 → 17:05'],
  [local(1, 23), local(2, 0), '1 Mar 2026, 23:05 → 2 Mar 2026, 00:05'],
  [local(1, 9), null, '1 Mar 2026, 09:05'],
  [local(1, 9), 'soon', '1 Mar 2026, 09:05'],
  ['yesterday', local(1, 9), 'yesterday → 1 Mar 2026, 09:05'],
])('from %s to %s reads %s', (start, end, text) => {
  expect(formatSessionRange(start, end, 'en-GB')).toBe(text);
});

test('sessions are searched, sorted and added up', () => {
  const all = [
    session('ten', { machineName: 'PC 10', durationSeconds: 5, startedAt: 'never' }),
    session('old', { machineName: 'écran', viewerEmail: 'Sam@example.org' }),
    session('two', { machineName: 'PC 2', durationSeconds: 9, startedAt: local(2, 9) }),
    session('new', { machineName: 'Ecran', startedAt: local(3, 9), machineClientId: '999999999' }),
  ];
  expect(ids(sortSessions(all, 'date'))).toBe('new two old ten');
  expect(ids(sortSessions(all, 'duration'))).toBe('two ten old new');
  expect(ids(sortSessions(all, 'device'))).toBe('new old two ten');
  const found = ['  ', ' pc ', 'SAM', '456', '123 456'].map((text) =>
    ids(filterSessions(all, text)),
  );
  expect(found).toEqual(['ten old two new', 'ten two', 'old', 'ten old two', '']);
  expect(totalDurationSeconds(all)).toBe(14);
});

test('the timeline begins with the newest, and puts an intervention above a session of its instant', () => {
  const note = (id: string, startedAt: string) => ({
    id,
    startedAt,
    title: id,
    category: 'autre',
    organizationId: null,
  });
  const timeline = buildTimeline(
    [note('undated', '?'), note('note', local(1, 9))],
    [session('same'), session('later', { startedAt: local(2, 9) })],
  );
  expect(ids(timeline)).toBe('later note same undated');
});

test.each([
  [{ viewerEmail: ' a@b ', viewerEmailSource: 'current' }, ['a@b', false, true]],
  [{ viewerEmail: ' ', viewerUserId: 'u1', viewerEmailSource: 'current' }, ['u1', true, false]],
  [{}, ['unknown', false, false]],
])('the viewer of %j', (facts, [label, unresolved, current]) => {
  expect(sessionViewerIdentity(session('s', facts), 'unknown')).toEqual({
    label,
    unresolved,
    current,
  });
});

test.each([
  [{ id: '123456789', name: 'Phone', enrolled: false }, 'interventions.viewerDeviceNamed'],
  [{ id: '123456789', name: ' ', enrolled: false }, 'interventions.viewerDeviceUnenrolled'],
  [{ id: '123456789', name: null, enrolled: true }, 'interventions.viewerDeviceId'],
  [{ id: '', name: 'Phone', enrolled: true }, undefined],
])('the viewer’s device %j', (viewerDevice, key) => {
  expect(sessionViewerDeviceLabel({ viewerDevice })?.key).toBe(key);
});

test.each([
  [{ clientId: '123456789', name: null, hostname: ' HOST ' }, 'HOST · 123 456 789'],
  [{ clientId: '123456789', name: '', hostname: 'HOST' }, '123 456 789'],
  [{ clientId: '999999999', name: 'Other', hostname: null }, '123 456 789'],
])('the heading among %j', (machine, heading) => {
  expect(deviceHeading([machine], '123456789')).toBe(heading);
});

test.each([
  ['both added below', 'jam\nfuse', 'jam\ndrum', 'jam\nfuse\ndrum'],
  ['added above and below', 'fuse\njam', 'drum\njam\nlid', 'fuse\ndrum\njam\nlid'],
  ['ticked off by a colleague', 'jam: done', 'jam\ndrum', 'jam: done\ndrum'],
  ['ticked off by me', 'jam\nfuse', 'jam: done', 'jam: done\nfuse'],
  ['a line that stands there twice', 'jam\nfuse', 'jam\ndrum\njam', 'jam\nfuse\ndrum\njam'],
  ['the same line added by both', 'jam\nfuse', 'jam\nfuse\ndrum', 'jam\nfuse\ndrum'],
])('notes that two people changed: %s', (_how, theirs, mine, both) => {
  expect(bothNotes(['jam'], mine, theirs)).toBe(both);
});
