// An inventory for a spreadsheet: one line a value, with its section and its key.
import type { Translate } from '#/i18n/i18n';
import { formatDiskModel, formatDiskStatus, type InventoryReport } from './inventoryReport';
import { cpuRows, osRows, type Row, warningRows } from './inventorySections';

/** By this a spreadsheet knows that the text is UTF-8. */
const BYTE_ORDER_MARK = '\uFEFF';
/** In most of Europe a spreadsheet parts fields at semicolons. It takes our commas for text, and the quotes
 * after them keep nothing together. */
const FORMULA = /(^|[;\r\n])(?=[^\S\r\n]*[=+\-@])/g;
const NEGATIVE_NUMBER = /^-\d+(\.\d+)?$/;

/** Whoever installs a program chooses its name, and a spreadsheet would run one that is a formula. */
function field(text: string): string {
  const harmless = NEGATIVE_NUMBER.test(text) ? text : text.replace(FORMULA, "$1'");
  return `"${harmless.replaceAll('"', '""')}"`;
}

function buildInventoryCsvRows(report: InventoryReport, t: Translate): string[] {
  const { os, cpu, ram, bios } = report;
  const lines: string[] = [];
  const add = (section: string, rows: Row[]) => {
    for (const [key, value] of rows) lines.push([section, key, value].map(field).join(','));
  };
  const gb = t('inventory.fields.unitGb');
  const total = `${t('inventory.fields.total')} (${gb})`;
  const size = `${t('inventory.export.size')} (${gb})`;
  const model = t('inventory.fields.model');
  const name = t('inventory.export.name');

  add(t('inventory.export.colSection'), [
    [t('inventory.export.colKey'), t('inventory.export.colValue')],
  ]);
  if (os) add('OS', osRows(os, t));
  if (cpu) add('CPU', cpuRows(cpu, t));
  if (ram) add('RAM', [[total, ram.total_gb]]);
  ram?.banks.forEach((bank, at) => {
    add(t('inventory.export.ramBank', { n: at + 1 }), [
      [t('inventory.export.slot'), bank.slot],
      [size, bank.size_gb],
      [`${t('inventory.export.speed')} (MHz)`, bank.speed_mhz],
    ]);
  });
  report.disks.forEach((disk, at) => {
    const section = t('inventory.fields.disk', { n: at + 1 });
    add(section, [
      [model, formatDiskModel(disk.model, t('inventory.fields.emmcDisk'))],
      [size, disk.size_gb],
      [t('inventory.export.status'), formatDiskStatus(disk.status, t)],
    ]);
    for (const volume of disk.volumes) {
      add(`${section} ${t('inventory.export.volume')} ${volume.letter}`, [
        ['FS', volume.file_system],
        [total, volume.size_gb],
        [`${t('inventory.export.free')} (${gb})`, volume.free_gb],
      ]);
    }
  });
  report.gpus.forEach((gpu, at) => {
    add(`GPU ${at + 1}`, [
      [name, gpu.name],
      [`${t('inventory.export.vram')} (${t('inventory.fields.unitMb')})`, gpu.vram_mb],
      [t('inventory.export.driver'), gpu.driver_version],
    ]);
  });
  report.nics.forEach((nic, at) => {
    add(`NIC ${at + 1}`, [
      [name, nic.name],
      ['MAC', nic.mac],
      ['IPv4', nic.ipv4],
      ['DHCP', nic.dhcp],
    ]);
  });
  if (bios) {
    add('BIOS', [
      [t('inventory.export.manufacturer'), bios.manufacturer],
      [t('inventory.fields.version'), bios.version],
    ]);
    add(t('inventory.fields.motherboard'), [
      [model, bios.motherboard],
      [t('inventory.export.serial'), bios.serial],
    ]);
  }
  add(
    t('inventory.export.software'),
    report.software.map((program) => [program.name, `${program.version} (${program.publisher})`]),
  );
  add(
    t('inventory.export.hotfix'),
    report.hotfixes.map(({ id, installed }) => [id, installed]),
  );
  add(t('inventory.export.warning'), warningRows(report, t));
  return lines;
}

export function buildInventoryCsv(report: InventoryReport, t: Translate): string {
  return BYTE_ORDER_MARK + buildInventoryCsvRows(report, t).join('\r\n');
}
