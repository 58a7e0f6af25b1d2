// Keeps this phone in the signed-in account's list of machines.
import type { MachineRegistration } from '#/api/machines';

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
