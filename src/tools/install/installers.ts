// Which files are installers, and how one is run: only with the service's leave, which also hears
// how it ended.
import { authorizeAppInstall, type InstallMode, reportAppInstallResult } from '#/api/auditLog';
import type { FileInfo } from '#/files/engine/listing';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';
import { type Outcome, outcomeOf } from '../shared/outcome';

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
  const { error } = await outcomeOf(() => authorizeAppInstall(SOURCE, path, machineClientId, mode));
  if (error !== undefined) return { name, mode, error };
  const outcome = await outcomeOf(() =>
    mode === 'interactive'
      ? client.installApp('host_file_interactive', path)
      : client.installApp(SOURCE, path, silentArguments.trim()),
  );
  void reportAppInstallResult(SOURCE, path, outcome.result?.exit ?? -1, machineClientId, mode);
  return { name, mode, ...outcome };
}
