// An inventory as titled sections of labelled values: for the screen, and as plain text.
import type { Translate } from '#/i18n/i18n';
import { formatDiskModel, formatDiskStatus, type InventoryReport } from './inventoryReport';

/** A row that belongs to the one above it says so. */
export type Row = [label: string, value: string, isSub?: boolean];

type Section = { title: string; rows: Row[] /** What was left out. */; rest?: string };

const LISTED_SOFTWARE = 100;

export function osRows(os: NonNullable<InventoryReport['os']>, t: Translate): Row[] {
  return [
    [t('inventory.fields.edition'), os.edition],
    [t('inventory.fields.version'), os.version],
    [t('inventory.fields.build'), os.build],
    [t('inventory.fields.lastBoot'), os.last_boot],
    [t('inventory.fields.uptime'), os.uptime],
  ];
}

export function cpuRows(cpu: NonNullable<InventoryReport['cpu']>, t: Translate): Row[] {
  return [
    [t('inventory.fields.model'), cpu.model],
    [t('inventory.fields.cores'), cpu.cores],
    [t('inventory.fields.threads'), cpu.threads],
  ];
}

function diskRows(disk: InventoryReport['disks'][number], t: Translate, isText: boolean): Row[] {
  const gb = t('inventory.fields.unitGb');
  const label = isText ? `${t('inventory.export.statusLabel')}: ` : '';
  return [
    [
      formatDiskModel(disk.model, t('inventory.fields.emmcDisk')),
      `${disk.size_gb} ${gb} — ${label}${formatDiskStatus(disk.status, t)}`,
    ],
    ...disk.volumes.map(
      ({ letter, file_system, free_gb, size_gb }): Row => [
        isText ? letter.replace(/:$/, '') : letter,
        `${file_system} ${free_gb}/${size_gb} ${gb} ${t('inventory.fields.free')}`,
        true,
      ],
    ),
  ];
}

/** All that the report has but its warnings. The text words a few things in its own way. */
export function sectionsOf(report: InventoryReport, t: Translate, form: 'screen' | 'text') {
  const { os, cpu, ram, bios, software } = report;
  const isText = form === 'text';
  const gb = t('inventory.fields.unitGb');
  const serial = t(isText ? 'inventory.export.serial' : 'inventory.fields.motherboardSerial');
  const unlisted = software.length - LISTED_SOFTWARE;
  const sections: (Section | undefined)[] = [
    os && { title: t('inventory.sections.os'), rows: osRows(os, t) },
    cpu && { title: t('inventory.sections.cpu'), rows: cpuRows(cpu, t) },
    ram && {
      title: t('inventory.sections.ram'),
      rows: [
        [t('inventory.fields.total'), `${ram.total_gb} ${gb}`],
        ...ram.banks.map(
          ({ slot, size_gb, speed_mhz }, at): Row => [
            t('inventory.fields.ramModule', { n: at + 1, slot }),
            `${size_gb} ${gb} @ ${speed_mhz} MHz`,
          ],
        ),
      ],
    },
    {
      title: t('inventory.sections.disks'),
      rows: report.disks.flatMap((disk) => diskRows(disk, t, isText)),
    },
    {
      title: t('inventory.sections.gpu'),
      rows: report.gpus.map(({ name, vram_mb, driver_version }) => [
        name,
        `${vram_mb} ${t('inventory.fields.unitMb')}, ${t('inventory.fields.driver')} ${driver_version}`,
      ]),
    },
    {
      title: t('inventory.sections.nics'),
      rows: report.nics.map(({ name, ipv4, mac, dhcp }) => [
        name,
        `${ipv4} (${mac})${dhcp === 'true' ? ' DHCP' : ''}`,
      ]),
    },
    bios && {
      title: t('inventory.sections.bios'),
      rows: [
        ['BIOS', `${bios.manufacturer} ${bios.version}`],
        [t('inventory.fields.motherboard'), bios.motherboard],
        ...(bios.serial ? [[serial, bios.serial] satisfies Row] : []),
      ],
    },
    {
      title: `${t('inventory.sections.software')} (${software.length})`,
      rows: software
        .slice(0, LISTED_SOFTWARE)
        .map(({ name, version, publisher }) => [name, `${version} — ${publisher}`]),
      ...(unlisted > 0 && { rest: t('inventory.export.andMore', { n: unlisted }) }),
    },
    {
      title: t(isText ? 'inventory.export.recentUpdates' : 'inventory.sections.hotfixes'),
      rows: report.hotfixes.map(({ id, installed }) => [id, installed]),
    },
  ];
  return sections.flatMap((section) => (section?.rows.length ? [section] : []));
}

export function warningRows({ errors }: InventoryReport, t: Translate): Row[] {
  return errors.map((text, at) => [`${t('inventory.export.errAbbr')} ${at + 1}`, text]);
}

export function buildInventoryText(report: InventoryReport, t: Translate): string {
  const sections = sectionsOf(report, t, 'text');
  if (report.errors.length > 0) {
    sections.push({ title: t('inventory.export.warnings'), rows: warningRows(report, t) });
  }
  return [
    `=== ${t('inventory.export.title')} ${report.collected_at} ===`,
    ...sections.flatMap(({ title, rows, rest }) => [
      '',
      `--- ${title} ---`,
      ...rows.map(([label, value, isSub]) => `${isSub ? '    ' : '  '}${label}: ${value}`),
      ...(rest ? [`  ${rest}`] : []),
    ]),
  ].join('\n');
}
