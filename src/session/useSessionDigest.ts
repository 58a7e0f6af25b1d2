// Gathers what happens in a session, for the summary that may be asked for at any time.
import { useState } from 'react';
import { currentLanguage } from '#/i18n/i18n';
import type { CopilotThreadItem } from '#/tools/assistant/Copilot';
import type { ProcMgrAction } from '#/tools/processes/ProcessManager';
import type { ScriptExecution } from '#/tools/scripts/useScriptRun';
import type { SessionDigest } from '#/tools/summary/summaryPrompt';
import type { ChatEntry } from './chat/useChat';
import { useConnection } from './connection/ConnectionContext';
import { useTransferredFiles } from './files/useTransferredFiles';
import { useSession } from './ground/SessionContext';

export function useSessionDigest(chat: readonly ChatEntry[]) {
  const { hostId } = useSession();
  const { connectedSince } = useConnection();
  const transferredFiles = useTransferredFiles();
  const [copilotThread, onThreadChange] = useState<readonly CopilotThreadItem[]>([]);
  const [procMgrActions, setActions] = useState<readonly ProcMgrAction[]>([]);
  const [scriptsExecuted, setScripts] = useState<readonly ScriptExecution[]>([]);

  const buildDigest = (): SessionDigest => {
    const now = Date.now();
    const start = connectedSince ?? now;
    return {
      machineId: hostId,
      durationSeconds: Math.round((now - start) / 1000),
      startedAt: new Date(start).toISOString(),
      chatMessages: chat.map(({ from, text, ts }) => ({ from, text, ts })),
      copilotThread,
      transferredFiles,
      procMgrActions,
      scriptsExecuted,
      uiLanguage: currentLanguage(),
    };
  };
  return {
    buildDigest,
    onThreadChange,
    onAction: (action: ProcMgrAction) => setActions((before) => [...before, action]),
    onExecuted: (run: ScriptExecution) => setScripts((before) => [...before, run]),
  };
}
