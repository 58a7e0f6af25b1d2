// A computer's inventory as its agent sends it. Every value is kept as the text that it shows as, and
// an entry of a list that is no record is left out.
import { asList, asObject, asText, type JsonObject, parseJson } from '#/common/json';
import type { Translate } from '#/i18n/i18n';

export type InventoryReport = ReturnType<typeof readReport>;

const NAMELESS_EMMC = ['', 'mmc', 'sdmmc', 'sd/mmc', 'generic mmc', 'generic mmc card'];
const DISK_STATUSES = ['healthy', 'warning', 'unhealthy', 'unknown', 'ok'] as const;

export function parseInventoryReport(text: string): InventoryReport {
  const value = parseJson(text);
  if (value === undefined) throw new Error('Rapport d’inventaire illisible (JSON invalide).');
  const report = asObject(value);
  if (!report) throw new Error('Rapport d’inventaire illisible (format inattendu).');
  if (report.__truncated === true) {
    throw new Error('Rapport d’inventaire trop volumineux — tronqué côté hôte.');
  }
  return readReport(report);
}

const shown = (value: unknown) => (typeof value === 'object' ? '' : String(value ?? ''));

function record<Read>(value: unknown, read: (fields: JsonObject) => Read): Read | undefined {
  const fields = asObject(value);
  return fields && read(fields);
}

function records<Read>(value: unknown, read: (fields: JsonObject) => Read): Read[] {
  return (asList(value) ?? []).flatMap((entry) => record(entry, read) ?? []);
}

function readReport(report: JsonObject) {
  return {
    collected_at: asText(report.collected_at) ?? '',
    os: record(report.os, (os) => ({
      edition: shown(os.edition),
      version: shown(os.version),
      build: shown(os.build),
      last_boot: shown(os.last_boot),
      uptime: shown(os.uptime),
    })),
    cpu: record(report.cpu, (cpu) => ({
      model: shown(cpu.model),
      cores: shown(cpu.cores),
      threads: shown(cpu.threads),
    })),
    ram: record(report.ram, (ram) => ({
      total_gb: shown(ram.total_gb),
      banks: records(ram.banks, (bank) => ({
        slot: shown(bank.slot),
        size_gb: shown(bank.size_gb),
        speed_mhz: shown(bank.speed_mhz),
      })),
    })),
    disks: records(report.disks, (disk) => ({
      model: shown(disk.model),
      size_gb: shown(disk.size_gb),
      status: shown(disk.status),
      volumes: records(disk.volumes, (volume) => ({
        letter: shown(volume.letter),
        file_system: shown(volume.file_system),
        free_gb: shown(volume.free_gb),
        size_gb: shown(volume.size_gb),
      })),
    })),
    gpus: records(report.gpus, (gpu) => ({
      name: shown(gpu.name),
      vram_mb: shown(gpu.vram_mb),
      driver_version: shown(gpu.driver_version),
    })),
    nics: records(report.nics, (nic) => ({
      name: shown(nic.name),
      mac: shown(nic.mac),
      ipv4: shown(nic.ipv4),
      dhcp: shown(nic.dhcp),
    })),
    bios: record(report.bios, (bios) => ({
      manufacturer: shown(bios.manufacturer),
      version: shown(bios.version),
      motherboard: shown(bios.motherboard),
      serial: shown(bios.serial),
    })),
    software: records(report.software, (program) => ({
      name: shown(program.name),
      version: shown(program.version),
      publisher: shown(program.publisher),
    })),
    hotfixes: records(report.hotfixes, (fix) => ({
      id: shown(fix.id),
      installed: shown(fix.installed),
    })),
    errors: (asList(report.errors) ?? []).map(shown).filter((warning) => warning !== ''),
  };
}

/** Storage that is soldered in often has no name worth showing. */
export function formatDiskModel(model: string, emmcLabel: string): string {
  const name = model.trim();
  if (NAMELESS_EMMC.includes(name.toLowerCase())) return emmcLabel;
  return /^vid[:\s]/i.test(name) ? `${emmcLabel} (${name})` : name;
}

export function formatDiskStatus(status: string, t: Translate): string {
  const word = status.trim();
  const known = DISK_STATUSES.find((one) => one === word.toLowerCase());
  return known ? t(`inventory.diskStatus.${known}`) : word;
}
