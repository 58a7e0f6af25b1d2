/*
 * Checks the session's rules as plain functions: values go in, and a text key, a small state or a
 * layout comes out, with nothing drawn or mocked. Tables hold the cases where several inputs
 * compete, so that the order of precedence is fixed by examples. Shared fixtures are spread into
 * new objects rather than changed, which keeps the cases independent of each other.
 */
import { type BannerState, sessionBanners, topBannersPlacement } from './banners';
import { captureReauthViewFor, staleCaptureReauthView } from './captureReauth';
import {
  cpuSeverity,
  diskSeverity,
  formatBps,
  parseLiveStatsSnapshot,
  ramSeverity,
} from './liveStats';
import { clipboardToastKey, imageAfterSave } from './notices';
import { filesBlockedNoticeKey, reconcilePosture } from './posture';
import {
  classifyConnectionError,
  type SessionErrorKey,
  sessionEndKind,
  sessionEndStatusLabel,
  sessionEndTitle,
} from './sessionEnd';
import {
  hostLabel,
  NO_WAITS,
  sessionSituation,
  sessionStatusText,
  videoPlaceholderSpinnerVisible,
} from './sessionSituation';
import { canSubmitUnlock, initialAccountSelection } from './unlock';

// The message of an Error decides the key, and an unknown message gets the general one. The last
// row is a bare string: though it contains 401, it isn't read as an expired session.
test.each([
  [new Error('HTTP 401'), 'errors.sessionExpired'],
  [new Error('ICE failed'), 'errors.p2p'],
  [new Error('service unavailable'), 'errors.p2p'],
  [new Error('connect ECONNREFUSED'), 'errors.hostNotFound'],
  [new Error('fetch: timed out'), 'errors.timeout'],
  [new Error('Network request failed'), 'errors.network'],
  [new Error('?'), 'errors.failed'],
  ['401', 'errors.failed'],
])('%s is %s', (error, key) => {
  expect(classifyConnectionError(error)).toBe(key);
});

// Each row gives the error key, then the kind, title and status label. Title and kind are separate
// matters: an unverified e-mail has a title of its own and is still a failure. Without a key, the
// end counts as a plain failure.
test.each<[SessionErrorKey | null, string, string, string]>([
  ['errors.endedByHost', 'ended', 'session.endedByHostTitle', 'session.ended'],
  ['errors.hostSharingStoppedCamera', 'ended', 'session.endedByHostTitle', 'session.ended'],
  ['errors.accessRevoked', 'ended', 'session.accessRevokedTitle', 'session.ended'],
  ['errors.guestEnded', 'ended', 'session.guestEndedTitle', 'session.ended'],
  ['errors.emailNotVerified', 'failed', 'session.emailNotVerifiedTitle', 'session.failed'],
  ['errors.connectionRefused', 'failed', 'session.failedTitle', 'session.failed'],
  [null, 'failed', 'session.failedTitle', 'session.failed'],
])('%s shows as %s', (key, kind, title, label) => {
  expect([sessionEndKind(key), sessionEndTitle(key), sessionEndStatusLabel(key)]).toEqual([
    kind,
    title,
    label,
  ]);
});

// Rows give the connection status, the waits, the situation and whether the spinner turns.
// Approval wins over consent, and so does a pending capture while connecting. While reconnecting
// only approval still counts, and once connected or failed no wait does. The spinner rests on a
// failure and wherever a wait is what shows.
test.each([
  ['connecting', {}, 'connecting', true],
  ['connecting', { awaitingConsent: true }, 'awaitingConsent', false],
  ['connecting', { awaitingConsent: true, captureReauth: 'pending' }, 'capturePending', false],
  ['connecting', { awaitingConsent: true, awaitingApproval: true }, 'awaitingApproval', false],
  ['reconnecting', { awaitingApproval: true }, 'awaitingApproval', false],
  ['reconnecting', { awaitingConsent: true, captureReauth: 'pending' }, 'reconnecting', true],
  ['connected', { awaitingApproval: true, captureReauth: 'not_validated' }, 'connected', true],
  ['failed', { awaitingApproval: true }, 'failed', false],
] as const)('%s with %j: %s', (status, waits, expected, spinner) => {
  // The defaults fill in the waits a row leaves out, so a row names only what matters to it.
  const situation = sessionSituation(status, { ...NO_WAITS, ...waits });
  expect(situation).toBe(expected);
  expect(videoPlaceholderSpinnerVisible(situation)).toBe(spinner);
});

// The status is "failed" both times; only the error key tells an ending from a failure.
test('the top bar says whether a failure was somebody’s wish', () => {
  expect(sessionStatusText('failed', 'errors.endedByHost')).toBe('session.ended');
  expect(sessionStatusText('failed', null)).toBe('session.failed');
});

// The name goes with the id it was stored under: asked for 222, the label is the bare id and not
// "Desk". An empty name also gives way to the id.
test('a stored name is shown for its own host only', () => {
  expect(hostLabel('111', { lastHostId: '111', lastHostName: 'Desk' })).toBe('Desk');
  expect(hostLabel('222', { lastHostId: '111', lastHostName: 'Desk' })).toBe('222');
  expect(hostLabel('111', { lastHostId: '111', lastHostName: '' })).toBe('111');
});

// Pending wins over a reason left in the same report. A reason alone means not validated, and
// neither of them means there is nothing to show.
test.each([
  [{ pending: true, reason: 'failed' }, 'pending'],
  [{ pending: false, reason: 'failed' }, 'not_validated'],
  [{ pending: false }, 'none'],
])('a capture report %j: %s', (report, view) => {
  expect(captureReauthViewFor(report)).toBe(view);
});

// Any other view has to pass through unchanged, as "none" does here.
test('only a pending authorisation goes stale', () => {
  expect(staleCaptureReauthView('pending')).toBe('not_validated');
  expect(staleCaptureReauthView('none')).toBe('none');
});

const FREE = { viewOnly: false, permLevel: 'full' } as const;
const WATCHING = { ...FREE, viewOnly: true };
const RESTRICTED = { ...FREE, permLevel: 'no_files_clipboard' } as const;

// Columns are the current posture, the report, the posture after it, and whether view-only or the
// permission level must be told again. A repeat is due only where the host reported something
// looser than the viewer's choice; tightening is simply taken over.
test.each([
  ['cannot end view-only', WATCHING, { viewOnly: false }, WATCHING, true, false],
  ['can begin it', FREE, { viewOnly: true }, WATCHING, false, false],
  ['cannot lift a restriction', RESTRICTED, { permLevel: 'full' }, RESTRICTED, false, true],
  ['can restrict', FREE, { permLevel: 'no_files_clipboard' }, RESTRICTED, false, false],
  ['leaves what it does not name', WATCHING, { permLevel: 'full' }, WATCHING, false, false],
] as const)('a host %s', (_what, current, reported, next, reaffirmViewOnly, reaffirmPermLevel) => {
  expect(reconcilePosture(current, reported)).toEqual({
    next,
    reaffirmViewOnly,
    reaffirmPermLevel,
  });
});

// Both limits hold in the first case, and the notice names view-only. The restriction is named
// only when it stands alone, and a free posture has no notice.
test('a blocked action names view-only before the restriction', () => {
  expect(filesBlockedNoticeKey({ ...RESTRICTED, viewOnly: true }, 'clipboard')).toBe(
    'permLevel.clipboardBlockedByViewOnly',
  );
  expect(filesBlockedNoticeKey(RESTRICTED)).toBe('permLevel.filesBlockedByRestriction');
  expect(filesBlockedNoticeKey(FREE)).toBeNull();
});

// The empty text is looked at before the sending: an empty value with sent false reads as "empty",
// while "x" with sent false is a network error.
test('only a paste that left is called sent', () => {
  expect(clipboardToastKey({ kind: 'text', value: 'x', sent: true })).toBe(
    'session.clipboard.sent',
  );
  expect(clipboardToastKey({ kind: 'text', value: 'x', sent: false })).toBe('errors.network');
  expect(clipboardToastKey({ kind: 'text', value: '', sent: false })).toBe(
    'session.clipboard.empty',
  );
});

// The image goes only if the save succeeded and it is still the one shown. In the last case "new"
// replaced "old" during the save, so it stays.
test('a clipboard image goes only once it is saved', () => {
  expect(imageAfterSave('old', 'old', true)).toBeNull();
  expect(imageAfterSave('old', 'old', false)).toBe('old');
  expect(imageAfterSave('new', 'old', true)).toBe('new');
});

const ACCOUNTS = ['a', 'b'].map((username) => ({ username, display: username }));

// Columns are the preselected name, the current choice and the result. A current choice that
// exists wins, so "a" stays despite "b". "c" is no account and falls back to "b"; "z" is none
// either, which leaves the selection empty.
test.each([
  ['b', 'a', 'a'],
  ['b', 'c', 'b'],
  ['z', '', ''],
  [undefined, '', ''],
])('preselected %s, chosen %s: %s', (preselect, current, selected) => {
  expect(initialAccountSelection(ACCOUNTS, preselect, current)).toBe(selected);
});

// A password is needed in every case. An account must be chosen only if there are accounts to
// choose from: with an empty list the password is enough, with two it isn't.
test.each([
  ['', ACCOUNTS, 'a', false],
  ['secret', [], '', true],
  ['secret', ACCOUNTS, '', false],
  ['secret', ACCOUNTS, 'b', true],
])('password "%s", %j, selected "%s": %s', (password, accounts, selected, allowed) => {
  expect(canSubmitUnlock(password, accounts, selected)).toBe(allowed);
});

describe('the banners', () => {
  // A state that yields no banner, so each row below shows the effect of its own changes alone.
  // Control that is null gives no banner; only false does.
  const quiet: BannerState = {
    ...FREE,
    micOn: false,
    blackScreenOn: false,
    controlAvailable: null,
    rebootRequested: false,
    lockHandoff: null,
    preloginLocked: false,
    cameraSource: false,
  };

  // A stronger message replaces a weaker one on the same subject. In the third row the camera is
  // named first in the state and comes last in the result, so the order is that of the rule and
  // not of the input.
  test.each([
    [
      'view-only hides the restriction',
      { ...RESTRICTED, viewOnly: true },
      ['session.viewOnlyActive'],
    ],
    [
      'the sign-in screen has taken over',
      { lockHandoff: 'switching', preloginLocked: true },
      ['session.preloginViewOnly'],
    ],
    [
      'in their order',
      { cameraSource: true, micOn: true, controlAvailable: false },
      ['session.micLive', 'session.controlUnavailable', 'camera.viewerSourceCamera'],
    ],
    ['nothing to say', {}, []],
  ] as const)('%s', (_what, state, texts) => {
    expect(sessionBanners({ ...quiet, ...state }).map(({ text }) => text)).toEqual(texts);
  });

  test('lie below the top bar, or below the status bar once it is hidden', () => {
    const insets = { top: 24, left: 0, right: 30 };
    const shown = { toolbarVisible: true, topBarHeight: 56, insets };
    // 64 is the bar's height of 56 plus 8, without the inset of 24 on top. 42 is the right inset
    // of 30 plus 12, and holds for both sides.
    expect(topBannersPlacement(shown)).toEqual({ top: 64, paddingHorizontal: 42 });
    // With the bar hidden, the inset takes its place: 24 plus 8.
    expect(topBannersPlacement({ ...shown, toolbarVisible: false }).top).toBe(32);
  });
});

describe("a remote computer's figures", () => {
  // The smallest report that is accepted; disks and temp_c may be missing.
  const figures = {
    cpu_pct: 12,
    ram_used_mb: 4096,
    ram_total_mb: 8192,
    disk_free_gb: 100,
    disk_total_gb: 500,
    net_up_bps: 10,
    net_down_bps: 20,
  };
  // The type is part of the message but not of the parsed result.
  const report = { ...figures, type: 'live_stats_snapshot' };
  const disk = { mount: 'D:', free_gb: 1, total_gb: 2 };

  // Fields that aren't known are left out, even inside a disk. The second row's last disk has no
  // mount, which drops the whole list, and the bad temperature goes without harming the rest. An
  // empty list is kept, as it differs from no list.
  test.each([
    [
      'as sent, without what is unknown',
      { disks: [{ ...disk, x: 1 }], more: 1 },
      { disks: [disk] },
    ],
    ['a bad disk costs the list', { disks: [disk, { free_gb: 1, total_gb: 2 }], temp_c: '?' }, {}],
    ['an empty list stays', { disks: [], temp_c: 40 }, { disks: [], temp_c: 40 }],
  ])('%s', (_what, extra, kept) => {
    expect(parseLiveStatsSnapshot({ ...report, ...extra })).toEqual({ ...figures, ...kept });
  });

  // A number sent as text isn't converted: "12" makes the whole report invalid.
  test('a report that lacks a figure is none', () => {
    expect(parseLiveStatsSnapshot({ ...report, cpu_pct: '12' })).toBeNull();
  });

  test('severities begin exactly at their limits', () => {
    // A load belongs to the higher step from the limit itself on: 70 already warns, and 69.9
    // doesn't.
    expect([69.9, 70, 90].map(cpuSeverity)).toEqual(['ok', 'warn', 'danger']);
    // 75 of 100 warns. A total of 0 has no share to work out and counts as ok.
    expect([ramSeverity(75, 100), ramSeverity(1, 0)]).toEqual(['warn', 'ok']);
    // For disks it is the free share that counts, so less is worse, and the limit still belongs to
    // the milder step: 10 of 100 warns, 9.99 is danger.
    expect([20, 10, 9.99].map((free) => diskSeverity(free, 100))).toEqual(['ok', 'warn', 'danger']);
  });

  test('rates', () => {
    // Units step by 1000, not 1024. Kilobytes are rounded to whole numbers, so 1500 reads as 2
    // KB/s, while megabytes keep one decimal.
    expect([999, 1000, 1500, 1_000_000].map(formatBps)).toEqual([
      '999 B/s',
      '1 KB/s',
      '2 KB/s',
      '1.0 MB/s',
    ]);
  });
});
