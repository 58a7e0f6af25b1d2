// A computer's processes and services as its host tells of them.

export type ProcessEntry = { pid: number; name: string; cpu: number; mem: number };

export type ServiceEntry = {
  name: string;
  displayName: string;
  /** "Running" or "Stopped"; anything else shows as paused. */
  status: string;
  startType: string;
  stopLocked?: boolean;
  restartLocked?: boolean;
  /** The host protects the service's startup type. */
  startLocked?: boolean;
};

export type ServiceAction = 'start' | 'stop' | 'restart';

export const SERVICE_STARTUP_MODES = ['automatic', 'manual', 'disabled'] as const;
export type ServiceStartupMode = (typeof SERVICE_STARTUP_MODES)[number];

export function isServiceStartupMode(value: unknown): value is ServiceStartupMode {
  return SERVICE_STARTUP_MODES.some((mode) => mode === value);
}
