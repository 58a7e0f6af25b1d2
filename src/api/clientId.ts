// The nine digits by which others reach this device, the same in every run.
import { androidId } from '#/platform/device/deviceFacts';
import { sha256Hex } from '#/platform/device/digest';
import { readSecure, writeSecure } from '#/platform/storage/secureStorage';

const CLIENT_ID_KEY = 'zqr_client_id';
export const CLIENT_ID = /^[0-9]{9}$/;

const DERIVATION_PREFIX = 'tbw-handset-derive-ky:';
const ANDROID_ID_MIN_LENGTH = 8;
// Many devices of one early Android release share this number.
const SHARED_ANDROID_ID = '9774d56d682e549c';

const VIEWER_ID_MAX_LENGTH = 32;

let lookup: Promise<string> | null = null;
let provisional = false;

/** Never fails. Everyone who asks gets the same ID. */
export function getStableClientId(): Promise<string> {
  lookup ??= findClientId();
  return lookup;
}

/** True when storage could not be read, so that another ID may be stored there. */
export function isClientIdProvisional(): boolean {
  return provisional;
}

async function findClientId(): Promise<string> {
  let readable = true;
  const stored = await readSecure(CLIENT_ID_KEY)
    .catch(() => readSecure(CLIENT_ID_KEY))
    .catch(() => {
      readable = false;
      return null;
    });
  if (stored && CLIENT_ID.test(stored)) return stored;

  const id = (await derivedId()) ?? randomId();
  if (readable) await writeSecure(CLIENT_ID_KEY, id).catch(() => undefined);
  else provisional = true;
  return id;
}

async function derivedId(): Promise<string | null> {
  try {
    const hardware = androidId()?.trim().toLowerCase() ?? '';
    if (hardware.length < ANDROID_ID_MIN_LENGTH || hardware === SHARED_ANDROID_ID) return null;
    const derived = await deriveNineDigitsFromAndroidId(hardware);
    return CLIENT_ID.test(derived) ? derived : null;
  } catch {
    return null;
  }
}

function randomId(): string {
  return String(100_000_000 + Math.floor(Math.random() * 900_000_000));
}

async function deriveNineDigitsFromAndroidId(hardware: string): Promise<string> {
  const digest = await sha256Hex(DERIVATION_PREFIX + hardware);
  const number = Number.parseInt(digest.slice(0, 12), 16);
  return String(100_000_000 + (number % 900_000_000));
}

/** The ID under which this device signals as a viewer. */
export function makeViewerClientId(clientId: string | null): string {
  return `v-${clientId?.trim() || 'anon'}`.slice(0, VIEWER_ID_MAX_LENGTH);
}
