// Which files are installers, and how one is run: only with the service's leave, which also hears
// how it ended.
import { describeAssistantError } from '#/api/assistant';
import { authorizeAppInstall, type InstallMode, reportAppInstallResult } from '#/api/auditLog';
import type { FileInfo } from '#/files/engine/listing';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';
import { exitOf, type Outcome, outcomeOf, outcomeOfWork } from '../shared/outcome';

export type InstallOutcome = Outcome<RemoteCommandResult> & { name: string; mode: InstallMode };

type Order = { installer: FileInfo; mode: InstallMode; silentArguments: string };

/** For the service both kinds come from here; the mode tells them apart. */
const SOURCE = 'host_file';

export function isInstallerFile({ is_directory, extension }: FileInfo): boolean {
  return !is_directory && /^(exe|msi)$/i.test(extension ?? '');
}

export function suggestSilentFlag(name: string): string {
  return /\.msi$/i.test(name) ? '/qn /norestart' : '/S';
}

export async function install(
  client: BorrowedClient,
  machineClientId: string,
  { installer: { name, path }, mode, silentArguments }: Order,
): Promise<InstallOutcome> {
  const leave = await outcomeOf(
    () => authorizeAppInstall(SOURCE, path, machineClientId, mode),
    describeAssistantError,
  );
  if (leave.error !== undefined) return { name, mode, ...leave };
  const outcome = await outcomeOfWork(() =>
    mode === 'interactive'
      ? client.installApp('host_file_interactive', path)
      : client.installApp(SOURCE, path, silentArguments.trim()),
  );
  void reportAppInstallResult(SOURCE, path, exitOf(outcome), machineClientId, mode);
  return { name, mode, ...outcome };
}
