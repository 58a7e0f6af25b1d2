// Who may answer under which client ID.
import type { Identity } from '../identity.ts';

export type RegistrationVerdict = 'accepted' | 'invalid' | 'owned';

const DEVICE_ID = /^\d{9}$/;

export const isViewerId = (clientId: string) => /^v-\w{1,30}$/.test(clientId);

/** The account on whose behalf a connection acts, if there is one. */
export function accountOf(identity: Identity): string | null {
  switch (identity.kind) {
    case 'account':
    case 'technician':
    case 'unattended':
      return identity.accountId;
    case 'machine':
      return identity.ownerId;
    case 'guestHost':
    case 'guest':
      return null;
  }
}

/**
 * `owner` is the account that the device with this ID belongs to, or whose connection answers
 * under it right now; null when it is nobody's.
 */
export function judgeRegistration(
  identity: Identity,
  clientId: string,
  owner: string | null,
): RegistrationVerdict {
  switch (identity.kind) {
    case 'machine':
    case 'guestHost':
      return clientId === identity.clientId ? 'accepted' : 'invalid';
    case 'account':
    case 'technician': {
      const free = owner === null || owner === identity.accountId;
      if (isViewerId(clientId)) return free ? 'accepted' : 'invalid';
      // A station shares itself with its own token, never with that of the technician who uses it.
      if (identity.kind === 'technician' || !DEVICE_ID.test(clientId)) return 'invalid';
      return free ? 'accepted' : 'owned';
    }
    // These open one door to one device; nobody is reached under them.
    case 'guest':
    case 'unattended':
      return 'invalid';
  }
}
