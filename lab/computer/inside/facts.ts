// What the computer is made of, as its reports tell it.
import type { Processes } from './Processes.ts';

/**
 * The shell's `hostname` and `whoami` and the telemetry all take the name from here, so they
 * agree.
 */
export const HOSTNAME = 'NORTHWIND-07';
export const USER = { username: 'robin', display: 'Robin Ashby' };
/**
 * 16 × 1024. The inventory states its 16 GB and its two banks of 8 separately, so a change here
 * must be made there too.
 */
const RAM_MB = 16_384;
/**
 * The inventory repeats these sizes in its volumes, and the two must be changed together. The
 * first entry is the one that the live statistics report as the disk.
 */
const DISKS = [
  { mount: 'C:', free_gb: 182.4, total_gb: 475.7 },
  { mount: 'D:', free_gb: 731.2, total_gb: 931.5 },
];
const DAY_MS = 86_400_000;
/**
 * Fixed once when the module loads, so that all reports name the same start and the uptime grows
 * from three days while the process lives.
 */
const STARTED = Date.now() - 3 * DAY_MS;

/**
 * A UTC day without its time, counted back from the moment of the call.
 */
const dayBefore = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString().slice(0, 10);

const minuteOf = (time: number) => new Date(time).toISOString().slice(0, 16).replace('T', ' ');

/**
 * In MB: 3200 for the system itself, plus the programs, whose `mem` is divided by a million. Two
 * programs of 150,000,000 each give 3500.
 */
const usedMemory = (processes: Processes) =>
  3200 + processes.list().reduce((sum, { mem }) => sum + mem / 1_000_000, 0);

/**
 * The programs' shares added up, but never above 100: 60 and 55 count as 100.
 */
const load = (processes: Processes) =>
  Math.min(
    100,
    processes.list().reduce((sum, { cpu }) => sum + cpu, 0),
  );

/**
 * The fields may be empty strings, as some entries of SOFTWARE show, so a reader can't rely on a
 * name.
 */
export interface Program {
  name: string;
  version: string;
  publisher: string;
}

/**
 * Temperature and incoming traffic follow from the load, so the numbers move together: at 20
 * percent they are 46 degrees and 66,000 bits a second. Bytes sent become bits by the factor 8, so
 * 1000 bytes are reported as 8000.
 */
export function liveStatistics(processes: Processes, sentBytesASecond: number) {
  const cpu = load(processes);
  return {
    cpu_pct: Math.round(cpu * 10) / 10,
    ram_used_mb: Math.round(usedMemory(processes)),
    ram_total_mb: RAM_MB,
    disk_free_gb: DISKS[0]?.free_gb ?? 0,
    disk_total_gb: DISKS[0]?.total_gb ?? 0,
    net_up_bps: Math.round(sentBytesASecond * 8),
    net_down_bps: 48_000 + Math.round(cpu * 900),
    temp_c: Math.round(41 + cpu / 4),
    disks: DISKS,
  };
}

export function telemetry(processes: Processes): string {
  // The five with the highest load, highest first, or fewer if fewer run.
  const busiest = processes
    .list()
    .sort((a, b) => b.cpu - a.cpu)
    .slice(0, 5);
  // Only services that should have started by themselves count; one that is started by hand may
  // well be stopped.
  const stopped = processes
    .services()
    .filter(({ status, startType }) => status !== 'Running' && startType === 'Automatic');
  return [
    `Computer: ${HOSTNAME}, signed in: ${USER.display}`,
    `Up since: ${new Date(STARTED).toISOString()}`,
    `Processor: ${load(processes).toFixed(1)} % busy`,
    `Memory: ${Math.round(usedMemory(processes))} of ${RAM_MB} MB in use`,
    ...DISKS.map(
      ({ mount, free_gb, total_gb }) => `Disk ${mount} ${free_gb} of ${total_gb} GB free`,
    ),
    `Busiest: ${busiest.map(({ name, cpu }) => `${name} ${cpu.toFixed(1)} %`).join(', ')}`,
    `Automatic services that don't run: ${stopped.map(({ name }) => name).join(', ') || 'none'}`,
  ].join('\n');
}

/**
 * Apart from the times and the list of software, which the caller hands over, the answer is
 * constant. The uptime counts whole days only, so it stays at 3 until a fourth has passed.
 */
export function inventory(software: readonly Program[]) {
  return {
    collected_at: minuteOf(Date.now()),
    os: {
      edition: 'Windows 11 Pro',
      version: '23H2',
      build: '22631',
      last_boot: minuteOf(STARTED),
      uptime: `${Math.floor((Date.now() - STARTED) / DAY_MS)} days`,
    },
    cpu: { model: 'Lab processor, 3.1 GHz', cores: 8, threads: 16 },
    ram: {
      total_gb: 16,
      banks: [
        { slot: 'A1', size_gb: 8, speed_mhz: 3200 },
        { slot: 'B1', size_gb: 8, speed_mhz: 3200 },
      ],
    },
    disks: [
      {
        model: 'Lab disk 512',
        size_gb: 476.9,
        status: 'Healthy',
        volumes: [{ letter: 'C:', file_system: 'NTFS', free_gb: 182.4, size_gb: 475.7 }],
      },
      {
        model: 'Generic MMC card',
        size_gb: 931.5,
        status: 'Warning',
        volumes: [{ letter: 'D:', file_system: 'NTFS', free_gb: 731.2, size_gb: 931.5 }],
      },
    ],
    gpus: [{ name: 'Lab graphics', vram_mb: 4096, driver_version: '31.0.101' }],
    nics: [{ name: 'Ethernet', mac: '02:00:00:10:02:03', ipv4: '192.0.2.17', dhcp: true }],
    bios: { manufacturer: 'Lab', version: '1.14', motherboard: 'LB-7', serial: 'LB7-000417' },
    software,
    hotfixes: [
      { id: 'KB5036980', installed: dayBefore(12) },
      { id: 'KB5036893', installed: dayBefore(26) },
    ],
    errors: [],
  };
}

/**
 * 333 entries in all: three plain ones, 220 packages with awkward names and 110 fonts.
 */
export const SOFTWARE: readonly Program[] = [
  { name: 'Northwind Orders', version: '4.2.1', publisher: 'Northwind' },
  { name: 'Tresolva agent', version: '1.0.0', publisher: 'Tresolva' },
  { name: 'Label printer driver', version: '2.8', publisher: 'Label & Sons' },
  // Installers name their programs as they like: all the same, at length, or not at all.
  ...Array.from({ length: 220 }, (_, index) => {
    const long = `Runtime for the applications of partners, language pack ${index}, for all users (x64)`;
    // The nameless case is tested first: 4, 34, 64 and so on get no name. Of the others, multiples
    // of 3 get the long name and the rest all share one, so 3 is long and 5 is a duplicate.
    const name = index % 30 === 4 ? '' : index % 3 ? 'Redistributable package' : long;
    // The version carries the index, which tells entries of the same name apart. Each fifth one,
    // from 0 on, has no publisher.
    return { name, version: `14.${index}`, publisher: index % 5 ? 'Partner Software' : '' };
  }),
  ...Array.from({ length: 110 }, (_, index) => {
    return { name: `Office font ${index + 1}`, version: '1.0', publisher: 'Type foundry' };
  }),
];
