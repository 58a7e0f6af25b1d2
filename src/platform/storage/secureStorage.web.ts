// A browser has no key store. A page served by the lab keeps its values in page storage, so that
// restarts can be tried; any other page forgets them when it closes.
import { servedByLab, standIn } from '../modules/standIns';

const memory = new Map<string, string>();

function store(): Pick<Storage, 'getItem' | 'setItem' | 'removeItem'> {
  if (servedByLab()) return window.localStorage;
  return {
    getItem: (key) => memory.get(key) ?? null,
    setItem: (key, value) => void memory.set(key, value),
    removeItem: (key) => void memory.delete(key),
  };
}

export async function readSecure(key: string): Promise<string | null> {
  standIn('secureStorage').use(`read ${key}`);
  return store().getItem(key);
}

export async function writeSecure(key: string, value: string): Promise<void> {
  standIn('secureStorage').use(`write ${key}`);
  store().setItem(key, value);
}

export async function deleteSecure(key: string): Promise<void> {
  standIn('secureStorage').use(`delete ${key}`);
  store().removeItem(key);
}
