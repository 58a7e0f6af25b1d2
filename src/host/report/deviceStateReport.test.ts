import { APP_VERSION } from '#/build/edition';
import { holdClock } from '../../../tests/unit/holdClock';
import { collectAndroidTelemetry, type ReportSources } from './deviceStateReport';
import { TelemetryDesk } from './TelemetryDesk';

holdClock();

const PHONE: ReportSources = {
  device: {
    manufacturer: 'Acme',
    modelName: 'One',
    osName: 'Android',
    osVersion: '15',
    deviceName: 'Kitchen',
    totalMemoryBytes: 8e9,
    locale: 'fr-CA',
    timezone: 'America/Toronto',
  },
  battery: async () => ({ level: 0.57, state: 'charging' }),
  storage: async () => ({ freeBytes: 12.4e9, totalBytes: 64e9 }),
  network: async () => ({ type: 'wifi', isConnected: true, isInternetReachable: null }),
};

test('the report of a phone that knows everything', async () => {
  expect(await collectAndroidTelemetry(PHONE)).toBe(
    `=== ÉTAT DE L'APPAREIL (hôte Android — lecture seule) ===

--- Appareil ---
Marque / modèle : Acme One
Système : Android 15
Nom : Kitchen
Locale : fr-CA — Fuseau : America/Toronto

--- Batterie ---
Niveau : 57 %
État : en charge

--- Stockage interne ---
Libre : 12,4 Go / 64,0 Go (19 % libre)

--- Mémoire ---
RAM totale : 8,0 Go

--- Réseau ---
Type : Wi-Fi
Connecté : oui — Internet accessible : inconnu

--- Application ---
Tresolva v${APP_VERSION}`,
  );
});

const device = (known: Partial<ReportSources['device']>) => ({
  device: { ...PHONE.device, ...known },
});

test.each<[Partial<ReportSources>, string]>([
  [
    { battery: () => Promise.reject(new Error()) },
    '--- Batterie ---\n(indisponible)\n\n--- Stockage interne ---\nLibre',
  ],
  [{ battery: async () => ({ level: -1, state: 'unknown' }) }, 'Niveau : inconnu\nÉtat : inconnu'],
  [{ storage: async () => ({ freeBytes: 0, totalBytes: 0 }) }, '0,0 Go / 0,0 Go\n'],
  [
    { network: async () => ({ type: 'WiMax', isConnected: false, isInternetReachable: false }) },
    'Type : WiMax\nConnecté : non — Internet accessible : non',
  ],
  [device({ modelName: null, osName: null }), 'modèle : Acme\nSystème : inconnu 15'],
  [device({ locale: null }), 'Locale : inconnue — Fuseau : America'],
  [device({ deviceName: ' ', locale: null, timezone: null }), 'Nom : inconnu\n\n'],
])('what is unknown is said to be: %#', async (sources, lines) => {
  expect(await collectAndroidTelemetry({ ...PHONE, ...sources })).toContain(lines);
});

test('one report at a time, and three seconds between two', async () => {
  const collect = jest.fn().mockResolvedValueOnce('report').mockRejectedValue(new Error('broken'));
  const desk = new TelemetryDesk(collect);
  const answer = jest.fn();
  await Promise.all([desk.serve(answer), desk.serve(answer)]);
  jest.advanceTimersByTime(2999);
  await desk.serve(answer);
  jest.advanceTimersByTime(1);
  await desk.serve(answer);
  const refusal = ['', expect.stringContaining('trop fréquente')];
  expect(answer.mock.calls).toEqual([refusal, ['report'], refusal, ['', 'broken']]);
});
