// The remote computer's load, memory, disks and network. Without a fresh report it says so.
import { useEffect, useEffectEvent } from 'react';
import { useTexts } from '#/i18n/i18n';
import { useSession } from '../ground/SessionContext';
import { Figure, FigureCard } from './FigureCard';
import {
  cpuSeverity,
  diskSeverity,
  formatBps,
  type LiveStatsSnapshot,
  parseLiveStatsSnapshot,
  ramSeverity,
  type StatSeverity,
  temperatureSeverity,
} from './liveStatsSnapshot';
import { useReports } from './useReports';

const COLORS: Record<StatSeverity, string> = { ok: '#86efac', warn: '#fbbf24', danger: '#fca5a5' };

export function LiveStats() {
  const { client, panels, hidOpen } = useSession();
  const isOn = panels.isOpen('liveStats');
  const [snapshot, hear] = useReports<LiveStatsSnapshot>(isOn && hidOpen, (on) =>
    client?.sendLiveStats(on),
  );
  const take = useEffectEvent((report: LiveStatsSnapshot | null) => report && hear(report));
  useEffect(
    () => client?.onLiveStatsSnapshot.listen((message) => take(parseLiveStatsSnapshot(message))),
    [client],
  );
  return isOn ? <LiveStatsOverlay snapshot={snapshot} /> : null;
}

function LiveStatsOverlay({ snapshot }: { snapshot: LiveStatsSnapshot | null }) {
  const t = useTexts();
  if (!snapshot) return <FigureCard title={t('liveStats.title')} note={t('liveStats.na')} />;
  const { cpu_pct, ram_used_mb, ram_total_mb, disk_free_gb, disk_total_gb, temp_c } = snapshot;
  const { disks = [], net_up_bps, net_down_bps } = snapshot;
  const ram = `${gigabytes(ram_used_mb).toFixed(1)}/${gigabytes(ram_total_mb).toFixed(0)} Go`;
  return (
    <FigureCard title={t('liveStats.title')}>
      <Figure
        label={t('liveStats.cpu')}
        value={`${cpu_pct.toFixed(0)} %`}
        color={COLORS[cpuSeverity(cpu_pct)]}
      />
      <Figure
        label={t('liveStats.ram')}
        value={ram}
        color={COLORS[ramSeverity(ram_used_mb, ram_total_mb)]}
      />
      {disks.map(({ mount, free_gb, total_gb }) => (
        <Figure
          key={mount}
          label={mount}
          // A drive without a medium has no size.
          {...(total_gb > 0
            ? {
                value: `${free_gb.toFixed(0)}/${total_gb.toFixed(0)} Go`,
                color: COLORS[diskSeverity(free_gb, total_gb)],
              }
            : { value: t('liveStats.na') })}
        />
      ))}
      {disks.length === 0 && (
        <Figure
          label={t('liveStats.disk')}
          value={`${disk_free_gb.toFixed(0)} Go ${t('liveStats.diskFreeSuffix')}`}
          color={COLORS[diskSeverity(disk_free_gb, disk_total_gb)]}
        />
      )}
      <Figure label="↑" value={formatBps(net_up_bps)} />
      <Figure label="↓" value={formatBps(net_down_bps)} />
      <Figure
        label={t('liveStats.temp')}
        value={temp_c === undefined ? t('liveStats.na') : `${temp_c.toFixed(0)} °C`}
        color={COLORS[temperatureSeverity(temp_c)]}
      />
    </FigureCard>
  );
}

function gigabytes(megabytes: number): number {
  return megabytes / 1024;
}
