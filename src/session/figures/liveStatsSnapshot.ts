// A remote computer's figures: how its report is read, how serious each one is, how rates are written.
import { asList, asNumber, asObject, asText, type JsonObject } from '#/common/json';

const FIGURES = [
  'cpu_pct',
  'ram_used_mb',
  'ram_total_mb',
  'disk_free_gb',
  'disk_total_gb',
  // Bytes a second.
  'net_up_bps',
  'net_down_bps',
] as const;

type Figures = Record<(typeof FIGURES)[number], number>;
type DiskStats = { mount: string; free_gb: number; total_gb: number };
export type LiveStatsSnapshot = Figures & { temp_c?: number; disks?: DiskStats[] };

export type StatSeverity = 'ok' | 'warn' | 'danger';

/** Null when a figure is missing: half a report would show half a computer. */
export function parseLiveStatsSnapshot(message: JsonObject): LiveStatsSnapshot | null {
  if (message.type !== 'live_stats_snapshot' || !hasFigures(message)) return null;
  const { cpu_pct, ram_used_mb, ram_total_mb, disk_free_gb, disk_total_gb } = message;
  const { net_up_bps, net_down_bps } = message;
  const temp_c = asNumber(message.temp_c);
  const disks = readDisks(message.disks);
  return {
    cpu_pct,
    ram_used_mb,
    ram_total_mb,
    disk_free_gb,
    disk_total_gb,
    net_up_bps,
    net_down_bps,
    ...(temp_c !== undefined && { temp_c }),
    ...(disks && { disks }),
  };
}

function hasFigures(message: JsonObject): message is JsonObject & Figures {
  return FIGURES.every((name) => asNumber(message[name]) !== undefined);
}

/** One bad entry spoils the list: the system drive stands for all then. */
function readDisks(value: unknown): DiskStats[] | undefined {
  const entries = asList(value);
  const disks = entries?.flatMap((entry) => {
    const disk = asObject(entry);
    const mount = asText(disk?.mount);
    const free_gb = asNumber(disk?.free_gb);
    const total_gb = asNumber(disk?.total_gb);
    if (mount === undefined || free_gb === undefined || total_gb === undefined) return [];
    return [{ mount, free_gb, total_gb }];
  });
  return disks?.length === entries?.length ? disks : undefined;
}

export function cpuSeverity(percent: number): StatSeverity {
  return above(percent, 70, 90);
}

export function ramSeverity(used: number, total: number): StatSeverity {
  return total > 0 ? above((used / total) * 100, 75, 90) : 'ok';
}

export function diskSeverity(free: number, total: number): StatSeverity {
  if (total <= 0) return 'ok';
  const percentFree = (free / total) * 100;
  if (percentFree < 10) return 'danger';
  return percentFree < 20 ? 'warn' : 'ok';
}

export function temperatureSeverity(celsius: number | undefined): StatSeverity {
  return above(celsius ?? 0, 75, 90);
}

function above(value: number, warn: number, danger: number): StatSeverity {
  if (value >= danger) return 'danger';
  return value >= warn ? 'warn' : 'ok';
}

/** A rate in decimal units. */
export function formatBps(rate: number): string {
  if (rate >= 1_000_000) return `${(Math.round(rate / 100_000) / 10).toFixed(1)} MB/s`;
  if (rate >= 1000) return `${Math.round(rate / 1000)} KB/s`;
  return `${rate} B/s`;
}
