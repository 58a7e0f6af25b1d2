// The stored settings. Every change is laid over what is stored at that moment, so a record that
// could not be read is never replaced.
import { readSecure, writeSecure } from '#/platform/secureStorage';
import { type AppSettings, DEFAULT_SETTINGS, parseSettings } from './settingsRecord';

const SETTINGS_KEY = 'zqr_app_settings_v1';

let unsaved: Partial<AppSettings> = {};
let lastSave: Promise<unknown> = Promise.resolve();
const listeners = new Set<(settings: AppSettings) => void>();

async function readSettings(): Promise<AppSettings> {
  const text = await readSecure(SETTINGS_KEY).catch(() => readSecure(SETTINGS_KEY));
  const { settings, outdated } = parseSettings(text);
  if (outdated) saveSettings(settings).catch(() => undefined);
  return settings;
}

/** Never fails: settings that can't be read show as the defaults. */
export async function loadSettings(): Promise<AppSettings> {
  const stored = await readSettings().catch(() => DEFAULT_SETTINGS);
  return { ...stored, ...unsaved };
}

export async function saveSettings(settings: AppSettings): Promise<void> {
  await writeSecure(SETTINGS_KEY, JSON.stringify(settings));
}

/** Lays a change over the stored record and gives the result. A change that can't be stored now goes
 * with the next one that can. */
export function patchSettings(patch: Partial<AppSettings>): Promise<AppSettings> {
  unsaved = { ...unsaved, ...patch };
  const save = lastSave.then(async () => {
    const changes = unsaved;
    const settings = { ...(await readSettings()), ...changes };
    await saveSettings(settings);
    if (unsaved === changes) unsaved = {};
    for (const listener of listeners) listener({ ...settings, ...unsaved });
    return settings;
  });
  lastSave = save.catch(() => undefined);
  return save;
}

/** Calls `listener` with the whole record after each save; gives the way to stop. */
export function onSettingsSaved(listener: (settings: AppSettings) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
