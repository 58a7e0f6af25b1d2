// The sheets that a session opens over its picture. Each lives as long as the session does and shows
// itself by `visible`, so that what it holds, and what it waits for, outlasts its closing.
import { type TextKey, useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { FilesSheet } from './files/FilesSheet';
import { useSession } from './ground/SessionContext';
import { useTakesText } from './ground/textFocus';
import type { PanelName } from './ground/usePanels';

const SHEETS = [
  'files',
  'terminal',
  'procMgr',
  'scripts',
  'install',
  'inventory',
  'copilot',
  'summary',
] as const satisfies readonly PanelName[];

export function ToolSheets() {
  const { panels } = useSession();
  useTakesText(SHEETS.some((name) => panels.isOpen(name)));
  const sheet = (name: (typeof SHEETS)[number]) => ({
    visible: panels.isOpen(name),
    onClose: () => panels.toggle(name, false),
  });
  return (
    <>
      <FilesSheet {...sheet('files')} />

      <EmptySheet {...sheet('terminal')} title="terminal.title" />
      <EmptySheet {...sheet('procMgr')} title="procMgr.title" />
      <EmptySheet {...sheet('scripts')} title="scriptsLibrary.title" />

      <EmptySheet {...sheet('install')} title="appInstall.title" />
      <EmptySheet {...sheet('inventory')} title="inventory.title" />
      <EmptySheet {...sheet('copilot')} title="ai.title" />
      <EmptySheet {...sheet('summary')} title="sessionSummary.title" />
    </>
  );
}

type EmptySheetProps = { visible: boolean; onClose: () => void; title: TextKey };

/** Stands where a sheet is still to be built. */
function EmptySheet({ title, ...sheet }: EmptySheetProps) {
  const t = useTexts();
  return (
    <BottomSheet {...sheet} title={t(title)} height="80%" closeLabel={t('common.close')}>
      {null}
    </BottomSheet>
  );
}
