// The place in which the session's tools open. Each has its sheet here, and fills it with its own part
// of the app.
import type { ComponentType } from 'react';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import type { IconName } from '#/ui/Icon';
import { useTakesText } from '../core/textFocus';
import { useSession } from '../SessionContext';
import type { PanelName } from '../usePanels';

type ToolSheet = {
  name: PanelName;
  title: TextKey;
  icon: IconName;
  /** Absent until the app has the tool. */
  Content?: ComponentType;
};

const SHEETS: readonly ToolSheet[] = [
  { name: 'files', title: 'files.title', icon: 'folder-outline' },
  { name: 'terminal', title: 'terminal.title', icon: 'terminal-outline' },
  { name: 'procMgr', title: 'procMgr.title', icon: 'list-outline' },
  { name: 'scripts', title: 'scriptsLibrary.title', icon: 'build-outline' },
  { name: 'install', title: 'appInstall.title', icon: 'cube-outline' },
  { name: 'inventory', title: 'inventory.title', icon: 'file-tray-full-outline' },
  { name: 'copilot', title: 'ai.title', icon: 'hardware-chip-outline' },
  { name: 'summary', title: 'sessionSummary.title', icon: 'document-text-outline' },
];

export function ToolSheetSlot() {
  const t = useTexts();
  const { panels } = useSession();
  useTakesText(SHEETS.some(({ name }) => panels.isOpen(name)));
  return SHEETS.map(({ name, title, icon, Content }) => (
    <BottomSheet
      key={name}
      visible={panels.isOpen(name)}
      title={t(title)}
      icon={icon}
      height="80%"
      closeLabel={t('common.close')}
      onClose={() => panels.toggle(name, false)}
    >
      {Content && <Content />}
    </BottomSheet>
  ));
}
