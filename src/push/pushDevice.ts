// Tells the service how to reach this device, and to forget it when the user signs out.
import { errorForLog } from '#/api/ApiError';
import { accountLife } from '#/api/accountLife';
import { apiFetch } from '#/api/apiClient';
import { getStableClientId } from '#/api/clientId';
import { PUSH_PROJECT_ID } from '#/build/edition';
import { asId, asObject } from '#/common/json';
import { isPhysicalDevice } from '#/platform/device/deviceFacts';
import {
  askNotificationPermission,
  notificationPermission,
  pushToken,
} from '#/platform/notifications/notifications';
import { deleteSecure, readSecure, writeSecure } from '#/platform/storage/secureStorage';
import { ensureAndroidChannel } from './channels';

const PUSH_DEVICE_ID_KEY = 'zqr_push_device_id';

type PushEnv = {
  platform?: string;
  requestPermission: () => Promise<boolean>;
  getToken: () => Promise<string | null>;
  getMachineClientId?: () => Promise<string>;
};

export const defaultPushEnv: PushEnv = {
  platform: 'android',
  requestPermission,
  getToken,
  getMachineClientId: getStableClientId,
};

async function requestPermission(): Promise<boolean> {
  if (!isPhysicalDevice) {
    console.log('[push] appareil non physique — pas de jeton push possible');
    return false;
  }
  await ensureAndroidChannel().catch((error) =>
    console.warn('[push] création du canal Android a échoué:', errorForLog(error)),
  );
  let status = await notificationPermission();
  if (status !== 'granted') status = await askNotificationPermission();
  if (status !== 'granted') console.log('[push] permission notifications refusée:', status);
  return status === 'granted';
}

async function getToken(): Promise<string | null> {
  try {
    return await pushToken(PUSH_PROJECT_ID);
  } catch (error) {
    // The message may quote the push service's reply, which holds the token.
    console.warn('[push] jeton push indisponible:', error instanceof Error ? error.name : '');
    return null;
  }
}

async function apiRegisterPushDevice(
  token: string,
  platform?: string,
  machineClientId?: string,
): Promise<{ id: string }> {
  const reply = await apiFetch('/push/devices', {
    method: 'POST',
    body: JSON.stringify({ token, platform, machineClientId }),
  });
  const id = asId(asObject(reply)?.id);
  if (!id) throw new Error('The service sent no ID for this push device');
  return { id };
}

async function apiDeletePushDevice(id: string): Promise<void> {
  await apiFetch(`/push/devices/${encodeURIComponent(id)}`, { method: 'DELETE' });
}

// A registration under way at sign-out must not leave this device with the account that was left: it
// stops before it is sent, or is waited for and removed.
let wantedFor: AbortSignal | null = null;
let sent: Promise<unknown> = Promise.resolve();

async function sendRegistration(
  token: string,
  platform?: string,
  machineClientId?: string,
): Promise<string> {
  const { id } = await apiRegisterPushDevice(token, platform, machineClientId);
  await writeSecure(PUSH_DEVICE_ID_KEY, id).catch(() => undefined);
  return id;
}

/** Gives the registration's ID, or null when this device can't be reached. Never fails. */
export async function registerPushDevice(env: PushEnv): Promise<string | null> {
  const life = accountLife();
  wantedFor = life;
  try {
    if (!(await env.requestPermission())) return null;
    const token = await env.getToken();
    if (!token) return null;
    const clientId = await env.getMachineClientId?.().catch(() => undefined);
    if (life.aborted || wantedFor !== life) return null;
    const registration = sendRegistration(token, env.platform, clientId);
    sent = registration.catch(() => undefined);
    return await registration;
  } catch {
    return null;
  }
}

/** Never fails, and always forgets the registration. */
export async function unregisterPushDevice(): Promise<void> {
  const life = accountLife();
  wantedFor = null;
  await sent;
  const id = await readSecure(PUSH_DEVICE_ID_KEY).catch(() => null);
  // By now it may be the next user's.
  if (life.aborted) return;
  await deleteSecure(PUSH_DEVICE_ID_KEY).catch(() => undefined);
  if (id) await apiDeletePushDevice(id).catch(() => undefined);
}
