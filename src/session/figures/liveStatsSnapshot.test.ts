import {
  cpuSeverity,
  diskSeverity,
  formatBps,
  parseLiveStatsSnapshot,
  ramSeverity,
} from './liveStatsSnapshot';

describe("a remote computer's figures", () => {
  const figures = {
    cpu_pct: 12,
    ram_used_mb: 4096,
    ram_total_mb: 8192,
    disk_free_gb: 100,
    disk_total_gb: 500,
    net_up_bps: 10,
    net_down_bps: 20,
  };
  const report = { ...figures, type: 'live_stats_snapshot' };
  const disk = { mount: 'D:', free_gb: 1, total_gb: 2 };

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

  test('a report that lacks a figure is none', () => {
    expect(parseLiveStatsSnapshot({ ...report, cpu_pct: '12' })).toBeNull();
  });

  test('severities begin exactly at their limits', () => {
    expect([69.9, 70, 90].map(cpuSeverity)).toEqual(['ok', 'warn', 'danger']);
    expect([ramSeverity(75, 100), ramSeverity(1, 0)]).toEqual(['warn', 'ok']);
    expect([20, 10, 9.99].map((free) => diskSeverity(free, 100))).toEqual(['ok', 'warn', 'danger']);
  });

  test('rates', () => {
    expect([999, 1000, 1500, 1_000_000].map(formatBps)).toEqual([
      '999 B/s',
      '1 KB/s',
      '2 KB/s',
      '1.0 MB/s',
    ]);
  });
});
