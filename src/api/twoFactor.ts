// Turns the account's second sign-in factor, an authenticator app, on and off.
import { asBoolean, asList, asObject, asText } from '#/common/json';
import { ApiError } from './ApiError';
import { apiFetch } from './apiClient';

export type TwoFactorSetup = {
  /** An image data URL. */
  qrCodeUrl: string;
  secret: string;
};

export async function api2faStatus(): Promise<boolean> {
  const enabled = asBoolean(asObject(await apiFetch('/auth/2fa/status'))?.enabled);
  if (enabled === undefined) throw new Error('The service sent no status');
  return enabled;
}

export async function api2faSetup(): Promise<TwoFactorSetup> {
  const reply = asObject(await apiFetch('/auth/2fa/setup', { method: 'POST' }));
  const qrCodeUrl = asText(reply?.qrCodeUrl);
  // Showing any other address would call whoever it names.
  if (!qrCodeUrl?.startsWith('data:image/')) throw new ApiError(400, 'Invalid QR code from server');
  return { qrCodeUrl, secret: asText(reply?.secret) ?? '' };
}

function sendCode(path: string, code: string): Promise<unknown> {
  return apiFetch(path, { method: 'POST', body: JSON.stringify({ code }) });
}

/** Gives the recovery codes: none where the service agreed and left them out. */
export async function api2faEnable(code: string): Promise<string[]> {
  const reply = asObject(await sendCode('/auth/2fa/enable', code));
  return (asList(reply?.recoveryCodes) ?? []).flatMap((entry) => asText(entry) || []);
}

export async function api2faDisable(code: string): Promise<void> {
  await sendCode('/auth/2fa/disable', code);
}
