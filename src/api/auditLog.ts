// The service's record of what is done to remote computers: its leave to install, and reports that
// nobody waits for.
import { onNetworkFound } from '#/platform/device/deviceState';
import { ApiError } from './ApiError';
import { accountLife } from './accountLife';
import { apiFetch } from './apiClient';

export type ScriptShell = 'powershell' | 'bash';

type ScriptExecutedReport = {
  name: string;
  source: 'ai' | 'library' | 'personal';
  shell: ScriptShell;
  exit: Exit;
  risk?: string;
  machineClientId?: string | undefined;
};

/** Null where nobody knows how it ended: such a record holds no exit code, for -1 counts as a failure. */
type Exit = number | null;

type ServiceStartupReport = {
  serviceName: string;
  previous: string | null;
  startup: string;
  machineClientId?: string | undefined;
};

export type InstallMode = 'silent' | 'interactive';

export const SCRIPT_NAME_CUT = 200;
const CLIENT_ID_CUT = 64;

const post = (path: string, body: object) =>
  apiFetch(path, { method: 'POST', body: JSON.stringify(body) });

function networkFound(life: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const goOn = () => {
      stop();
      life.removeEventListener('abort', goOn);
      resolve();
    };
    const stop = onNetworkFound(goOn);
    life.addEventListener('abort', goOn);
  });
}

/** Fails only when the service refuses. Work is often given up because the phone has lost its network,
 * and then it is recorded as soon as there is one. */
async function record(path: string, body: object): Promise<void> {
  const life = accountLife();
  while (!life.aborted) {
    try {
      await post(path, body);
      return;
    } catch (error) {
      if (error instanceof ApiError) throw error;
      // It was heard, whatever the answer says.
      if (error instanceof SyntaxError) return;
      await networkFound(life);
    }
  }
}

async function report(path: string, body: object): Promise<void> {
  await record(path, body).catch(() => undefined);
}

/** A service that takes no record without an exit code gets one all the same: what ran must be on record. */
async function reportEnd(path: string, exit: Exit, build: (exit?: number) => object) {
  if (exit !== null) return report(path, build(exit));
  const life = accountLife();
  await record(path, build()).catch((error: unknown) => {
    const isRefused = error instanceof ApiError && [400, 422].includes(error.status);
    return isRefused && !life.aborted ? report(path, build(-1)) : undefined;
  });
}

export function normalizeShell(shell: unknown): ScriptShell {
  return shell === 'bash' ? 'bash' : 'powershell';
}

export function reportScriptExecuted(run: ScriptExecutedReport): Promise<void> {
  return reportEnd('/audit-logs/script-executed', run.exit, (exit) => ({
    name: run.name.slice(0, SCRIPT_NAME_CUT),
    source: run.source,
    shell: run.shell,
    exit: exit === undefined || Number.isInteger(exit) ? exit : -1,
    risk: run.risk || undefined,
    machineClientId: run.machineClientId || undefined,
  }));
}

function serviceStartupReportBody(change: ServiceStartupReport) {
  const { serviceName, previous, startup } = change;
  const machineClientId = change.machineClientId?.slice(0, CLIENT_ID_CUT) || undefined;
  return { serviceName, previous, startup, machineClientId };
}

export function reportServiceStartupChanged(change: ServiceStartupReport): Promise<void> {
  return report('/audit-logs/service-startup-changed', serviceStartupReportBody(change));
}

/** The one call here that fails: an install that the service doesn't allow must not start. */
export async function authorizeAppInstall(
  source: string,
  packageId: string,
  machineClientId: string,
  mode: InstallMode,
): Promise<void> {
  await post('/app-install/authorize', { source, packageId, machineClientId, mode });
}

export function reportAppInstallResult(
  source: string,
  packageId: string,
  exit: Exit,
  machineClientId: string,
  mode: InstallMode,
): Promise<void> {
  return reportEnd('/app-install/result', exit, (code) => {
    return { source, packageId, exit: code, machineClientId, mode };
  });
}
