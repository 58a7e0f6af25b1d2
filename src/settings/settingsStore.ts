// The stored settings. Every change is laid over what is stored at that moment, so a record that
// could not be read is never replaced.
import { TaskChain } from '#/common/TaskChain';
import { readSecure, writeSecure } from '#/platform/storage/secureStorage';
import { type AppSettings, DEFAULT_SETTINGS, parseSettings } from './settingsRecord';

const SETTINGS_KEY = 'zqr_app_settings_v1';

let unsaved: Partial<AppSettings> = {};
const saves = new TaskChain();
const listeners = new Set<(settings: AppSettings) => void>();

async function readSettings(): Promise<ReturnType<typeof parseSettings>> {
  return parseSettings(await readSecure(SETTINGS_KEY).catch(() => readSecure(SETTINGS_KEY)));
}

/** Never fails: settings that can't be read show as the defaults. */
export async function loadSettings(): Promise<AppSettings> {
  try {
    const { settings, outdated } = await readSettings();
    if (outdated) patchSettings({}).catch(() => undefined);
    return { ...settings, ...unsaved };
  } catch {
    return { ...DEFAULT_SETTINGS, ...unsaved };
  }
}

async function saveSettings(settings: AppSettings): Promise<void> {
  await writeSecure(SETTINGS_KEY, JSON.stringify(settings));
}

/** Lays a change over the stored record and gives the result. A change that can't be stored now goes
 * with the next one that can. */
export function patchSettings(patch: Partial<AppSettings>): Promise<AppSettings> {
  unsaved = { ...unsaved, ...patch };
  return saves.run(async () => {
    const changes = unsaved;
    const settings = { ...(await readSettings()).settings, ...changes };
    await saveSettings(settings);
    if (unsaved === changes) unsaved = {};
    for (const listener of listeners) listener({ ...settings, ...unsaved });
    return settings;
  });
}

/** Calls `listener` with the whole record after each save; gives the way to stop. */
export function onSettingsSaved(listener: (settings: AppSettings) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
