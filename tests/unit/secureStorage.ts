// The device's key store in unit tests: `jest.mock('#/platform/storage/secureStorage', () =>
// jest.requireActual('<here>'))`. Writes take a moment, as on a phone; deletes are quick.
export const stored = new Map<string, string>();
export const faults = { reads: 0, writes: 0 };

const WRITE_MS = 20;

export async function readSecure(key: string): Promise<string | null> {
  if (faults.reads-- > 0) throw new Error('unreadable');
  return stored.get(key) ?? null;
}

export async function writeSecure(key: string, value: string): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, WRITE_MS));
  if (faults.writes-- > 0) throw new Error('unwritable');
  stored.set(key, value);
}

export async function deleteSecure(key: string): Promise<void> {
  stored.delete(key);
}
