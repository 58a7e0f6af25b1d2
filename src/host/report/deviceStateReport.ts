// The phone's state as a short text for a viewer's assistant. Its wording is fixed French, whatever
// the app's language.
import { APP_DISPLAY_NAME, APP_VERSION } from '#/build/edition';
import { diskSpace } from '#/files/phone/storage';
import { describeDevice, readBattery, readNetwork } from '#/platform/device/deviceState';
import type { Battery, DeviceDescription, Network } from '#/platform/device/deviceStateTypes';
import { attempt } from '#/platform/modules/attempt';

type Storage = { freeBytes: number; totalBytes: number };

export type ReportSources = {
  device: DeviceDescription;
  battery(): Promise<Battery | null>;
  storage(): Promise<Storage | null>;
  network(): Promise<Network | null>;
};

const BATTERY_STATES: Record<Battery['state'], string> = {
  unknown: 'inconnu',
  unplugged: 'sur batterie',
  charging: 'en charge',
  full: 'pleine (branchée)',
};

const NETWORK_TYPES = new Map([
  ['WIFI', 'Wi-Fi'],
  ['CELLULAR', 'Données mobiles'],
  ['ETHERNET', 'Ethernet'],
  ['VPN', 'VPN'],
  ['BLUETOOTH', 'Bluetooth'],
  ['NONE', 'Aucune connexion'],
  ['UNKNOWN', 'Inconnu'],
  ['', 'Inconnu'],
]);

const orUnknown = (text: string | null) => text?.trim() || 'inconnu';
const yesOrNo = (answer: boolean) => (answer ? 'oui' : 'non');
const gigabytes = (bytes: number) => `${(bytes / 1e9).toFixed(1).replace('.', ',')} Go`;

export function collectMobileHostTelemetry(): Promise<string> {
  return collectAndroidTelemetry({
    device: describeDevice(),
    battery: readBattery,
    storage: async () => diskSpace(),
    network: readNetwork,
  });
}

export async function collectAndroidTelemetry(sources: ReportSources): Promise<string> {
  const [battery, storage, network] = await Promise.all([
    probed(sources.battery, batteryLines),
    probed(sources.storage, storageLines),
    probed(sources.network, networkLines),
  ]);
  const memory = sources.device.totalMemoryBytes ?? 0;
  const sections = [
    ["=== ÉTAT DE L'APPAREIL (hôte Android — lecture seule) ==="],
    ['--- Appareil ---', ...deviceLines(sources.device)],
    ['--- Batterie ---', ...battery],
    ['--- Stockage interne ---', ...storage],
    ['--- Mémoire ---', `RAM totale : ${memory > 0 ? gigabytes(memory) : 'inconnue'}`],
    ['--- Réseau ---', ...network],
    ['--- Application ---', `${APP_DISPLAY_NAME} v${APP_VERSION}`],
  ];
  return sections.map((lines) => lines.join('\n')).join('\n\n');
}

/** A probe that fails costs only its own section. */
async function probed<Reading>(
  probe: () => Promise<Reading | null>,
  linesOf: (reading: Reading) => string[],
): Promise<string[]> {
  const reading = await attempt(probe);
  return reading ? linesOf(reading) : ['(indisponible)'];
}

function deviceLines(device: DeviceDescription): string[] {
  const { manufacturer, modelName, osName, osVersion, locale, timezone } = device;
  const model = [manufacturer, modelName].filter(Boolean).join(' ');
  const system = osName || osVersion ? `${orUnknown(osName)} ${orUnknown(osVersion)}` : 'inconnu';
  const lines = [
    `Marque / modèle : ${orUnknown(model)}`,
    `Système : ${system}`,
    `Nom : ${orUnknown(device.deviceName)}`,
  ];
  if (locale || timezone) {
    lines.push(`Locale : ${locale || 'inconnue'} — Fuseau : ${orUnknown(timezone)}`);
  }
  return lines;
}

function batteryLines({ level, state }: Battery): string[] {
  const percent = level >= 0 ? `${Math.round(level * 100)} %` : 'inconnu';
  return [`Niveau : ${percent}`, `État : ${BATTERY_STATES[state]}`];
}

function storageLines({ freeBytes, totalBytes }: Storage): string[] {
  const share = totalBytes > 0 ? ` (${Math.round((freeBytes / totalBytes) * 100)} % libre)` : '';
  return [`Libre : ${gigabytes(freeBytes)} / ${gigabytes(totalBytes)}${share}`];
}

function networkLines({ type, isConnected, isInternetReachable }: Network): string[] {
  const internet = isInternetReachable === null ? 'inconnu' : yesOrNo(isInternetReachable);
  return [
    `Type : ${NETWORK_TYPES.get(type.toUpperCase()) ?? type}`,
    `Connecté : ${yesOrNo(isConnected)} — Internet accessible : ${internet}`,
  ];
}
