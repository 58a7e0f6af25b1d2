// The sheets that a session opens over its picture. Each lives as long as the session does and shows
// itself by `visible`, so that what it holds, and what it waits for, outlasts its closing.
import { useState } from 'react';
import { isSummaryEligible, type OrgMembership } from '#/api/organizations';
import { CopilotPanel } from '#/tools/assistant/CopilotPanel';
import { InstallAppPanel } from '#/tools/install/InstallAppPanel';
import { InventoryPanel } from '#/tools/inventory/InventoryPanel';
import { ProcMgrPanel } from '#/tools/processes/ProcMgrPanel';
import { ScriptsPanel } from '#/tools/scripts/ScriptsPanel';
import { SessionSummaryPanel } from '#/tools/summary/SessionSummaryPanel';
import { TerminalPanel } from '#/tools/terminal/TerminalPanel';
import { HeaderSign } from '#/ui/BottomSheet';
import { useDuties } from './bars/DutiesContext';
import { UnreadSign } from './chat/UnreadSign';
import type { ChatEntry } from './chat/useChat';
import { useStatusText } from './connection/useStatusText';
import { FilesSheet } from './files/FilesSheet';
import { useHostFacts } from './ground/HostFacts';
import { useSession } from './ground/SessionContext';
import type { PanelName } from './ground/usePanels';
import { useSessionDigest } from './useSessionDigest';

export function ToolSheets({ chatEntries }: { chatEntries: readonly ChatEntry[] }) {
  const { panels, client, status, hostId, viewOnly } = useSession();
  const { platform } = useHostFacts();
  const { summaryWriter } = useDuties();
  const [chosen, choose] = useState<OrgMembership | null>(null);
  const writer = chosen && isSummaryEligible(chosen) ? chosen.organization : summaryWriter;
  const statusText = useStatusText();
  const digest = useSessionDigest(chatEntries);
  const unread = panels.badge('chat');
  const sheet = (name: PanelName) => ({
    visible: panels.isOpen(name),
    onClose: () => panels.toggle(name, false),
  });
  const tool = (name: PanelName) => ({
    ...sheet(name),
    client,
    isConnected: status === 'connected',
    statusText,
  });
  return (
    <HeaderSign value={unread > 0 && <UnreadSign count={unread} />}>
      <FilesSheet {...sheet('files')} />

      <TerminalPanel {...tool('terminal')} viewOnly={viewOnly} />
      <ProcMgrPanel
        {...tool('procMgr')}
        onAction={digest.onAction}
        viewOnly={viewOnly}
        hostIsAndroid={platform === 'android'}
        machineClientId={hostId}
      />
      <ScriptsPanel {...tool('scripts')} onExecuted={digest.onExecuted} machineClientId={hostId} />
      <InstallAppPanel {...tool('install')} machineClientId={hostId} />
      <InventoryPanel {...tool('inventory')} />
      <CopilotPanel
        {...tool('copilot')}
        onThreadChange={digest.onThreadChange}
        machineClientId={hostId}
        chosen={chosen}
        onChoose={choose}
      />
      <SessionSummaryPanel
        {...sheet('summary')}
        orgId={writer?.id ?? null}
        orgName={writer?.name ?? ''}
        machineClientId={hostId}
        buildDigest={digest.buildDigest}
      />
    </HeaderSign>
  );
}
