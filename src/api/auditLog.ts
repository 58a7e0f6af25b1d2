// The service's record of what is done to remote computers: its leave to install, and reports that
// nobody waits for.
import { apiFetch } from './apiClient';

export type ScriptShell = 'powershell' | 'bash';

type ScriptExecutedReport = {
  name: string;
  source: 'ai' | 'library' | 'personal';
  shell: ScriptShell;
  exit: number;
  risk?: string;
  machineClientId?: string | undefined;
};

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

async function report(path: string, body: object): Promise<void> {
  await post(path, body).catch(() => undefined);
}

export function normalizeShell(shell: unknown): ScriptShell {
  return shell === 'bash' ? 'bash' : 'powershell';
}

export function reportScriptExecuted(run: ScriptExecutedReport): Promise<void> {
  return report('/audit-logs/script-executed', {
    name: run.name.slice(0, SCRIPT_NAME_CUT),
    source: run.source,
    shell: run.shell,
    exit: Number.isInteger(run.exit) ? run.exit : -1,
    risk: run.risk || undefined,
    machineClientId: run.machineClientId || undefined,
  });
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
  exit: number,
  machineClientId: string,
  mode: InstallMode,
): Promise<void> {
  return report('/app-install/result', { source, packageId, exit, machineClientId, mode });
}
