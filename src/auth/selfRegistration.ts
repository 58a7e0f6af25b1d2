// Keeps this phone in the signed-in account's list of machines, until its user takes it off.
import { readUnlisted, storeUnlisted } from '#/api/accountTokens';
import { apiDeleteDevice, type MachineRegistration, registerThisDevice } from '#/api/machines';

/** The least time between two attempts that nothing forces. */
const SELF_REGISTER_THROTTLE_MS = 900_000;

type RegistrarEnv = {
  now: () => number;
  /** Fails when this phone can't say for certain who it is. */
  getClientId: () => Promise<string>;
  register: (registration: MachineRegistration) => Promise<void>;
  warn: (text: string, detail: unknown) => void;
  deviceType: 'phone' | 'tablet';
};

/** Only the next sign-in lists this phone again, or its own sharing. What has failed may have been done all
 * the same, and a phone that is still listed loses nothing. */
export async function unlistThisDevice(id: string): Promise<void> {
  storeUnlisted(true);
  await apiDeleteDevice(id);
}

export async function listThisDevice(registration: MachineRegistration): Promise<void> {
  if (!(await readUnlisted())) await registerThisDevice(registration);
}

export function createSelfRegistrar(env: RegistrarEnv) {
  let lastAttemptAt = Number.NEGATIVE_INFINITY;
  return {
    /** Never fails. */
    async attempt(force: boolean): Promise<void> {
      const now = env.now();
      if (!force && now - lastAttemptAt < SELF_REGISTER_THROTTLE_MS) return;
      lastAttemptAt = now;
      try {
        const clientId = await env.getClientId();
        await env.register({ clientId, platform: 'android', deviceType: env.deviceType });
      } catch (error) {
        env.warn('[machines] auto-enregistrement échoué:', error);
      }
    },
    reset(): void {
      lastAttemptAt = Number.NEGATIVE_INFINITY;
    },
  };
}
