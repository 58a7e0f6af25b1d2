// The service's check of a password for unattended access.
import { apiCheck } from '#/api/apiClient';
import { asObject, asText } from '#/common/json';

/** The password is right, but the machine belongs to another account: its owner will be told. */
export class UnattendedThirdPartyError extends Error {
  override readonly name = 'UnattendedThirdPartyError';

  constructor() {
    super('THIRD_PARTY_CONFIRMATION_REQUIRED');
  }
}

/** The token for one connection, or null when the password is wrong. */
export async function verifyUnattendedPassword(
  clientId: string,
  password: string,
  { acknowledged = false }: { acknowledged?: boolean } = {},
): Promise<{ unattendedToken: string } | null> {
  const response = await apiCheck(
    `/machines/client/${encodeURIComponent(clientId)}/unattended/verify`,
    { password, ...(acknowledged && { acknowledged }) },
  );
  if (!response) return null;
  if (response.status === 409) throw new UnattendedThirdPartyError();
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const unattendedToken = asText(asObject(await response.json())?.unattendedToken);
  if (!unattendedToken) throw new Error('The service sent no token');
  return { unattendedToken };
}
