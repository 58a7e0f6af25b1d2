// Installs a program on the remote computer, from an installer that lies there already.
import { useState } from 'react';
import type { InstallMode } from '#/api/auditLog';
import type { FileInfo } from '#/files/engine/listing';
import { useTexts } from '#/i18n/i18n';
import { live } from '#/ui/live';
import { Notice } from '#/ui/Notice';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { CommandFailure, CommandResult, ResultBox } from '../shared/CommandResult';
import { Label } from '../shared/Label';
import { type ToolProps, ToolSheet } from '../shared/ToolSheet';
import { InstallConfirmation } from './InstallConfirmation';
import { InstallerBrowser } from './InstallerBrowser';
import { type InstallOutcome, install, suggestSilentFlag } from './installers';
import { useInstallerFolder } from './useInstallerFolder';

type InstallAppPanelProps = ToolProps & { machineClientId: string };

export function InstallAppPanel({ client, machineClientId, ...sheet }: InstallAppPanelProps) {
  const t = useTexts();
  const folder = useInstallerFolder(client, sheet.visible);
  const [selected, setSelected] = useState<FileInfo | null>(null);
  const [silentArguments, setSilentArguments] = useState('');
  const [installing, setInstalling] = useState(false);
  const [outcome, setOutcome] = useState<InstallOutcome | null>(null);

  useSecondTapShield(selected !== null);

  // A result goes when the sheet closes over it; one that comes later waits to be seen.
  const [wasVisible, setWasVisible] = useState(sheet.visible);
  if (wasVisible !== sheet.visible) {
    setWasVisible(sheet.visible);
    setSelected(null);
    if (wasVisible) setOutcome(null);
  }

  const select = (installer: FileInfo) => {
    setSelected(installer);
    setSilentArguments(suggestSilentFlag(installer.name));
  };
  const start = async (installer: FileInfo, mode: InstallMode) => {
    if (!client) return;
    setSelected(null);
    setOutcome(null);
    setInstalling(true);
    setOutcome(await install(client, machineClientId, { installer, mode, silentArguments }));
    setInstalling(false);
  };

  return (
    <ToolSheet
      {...sheet}
      title={selected ? 'appInstall.confirmTitle' : 'appInstall.title'}
      icon="cube-outline"
    >
      {selected ? (
        <InstallConfirmation
          installer={selected}
          silentArguments={silentArguments}
          onArguments={setSilentArguments}
          canInstall={sheet.isConnected}
          onBack={() => setSelected(null)}
          onInstall={(mode) => void start(selected, mode)}
        />
      ) : (
        <InstallerBrowser folder={folder} disabled={installing} onSelect={select} />
      )}
      {installing && <Notice busy tone="accent" text={t('appInstall.installing')} />}
      {outcome && !selected && (
        <ResultBox
          title={`${t('appInstall.outputTitle')} — ${outcome.name}`}
          onClear={() => setOutcome(null)}
        >
          <Ending outcome={outcome} />
        </ResultBox>
      )}
    </ToolSheet>
  );
}

function Ending({ outcome }: { outcome: InstallOutcome }) {
  const t = useTexts();
  const { result, mode } = outcome;
  if (!result) return <CommandFailure text={outcome.error} mayHaveRun={outcome.mayHaveRun} />;
  if (mode === 'interactive') return <Label {...live('status')}>{t('appInstall.launched')}</Label>;
  return (
    <CommandResult result={result}>
      {result.exit === 0 ? t('appInstall.success') : `${t('appInstall.exitCode')} : ${result.exit}`}
    </CommandResult>
  );
}
