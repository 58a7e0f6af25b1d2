// The record of what is done in a session, kept as it happens, for the summary that may be asked for at
// any time.
import { useEffect, useState } from 'react';
import { currentLanguage } from '#/i18n/i18n';
import type { CopilotThreadItem } from '#/tools/assistant/Copilot';
import type { ProcMgrAction } from '#/tools/processes/ProcessManager';
import type { ScriptExecution } from '#/tools/scripts/useScriptRun';
import type { SessionDigest } from '#/tools/summary/summaryPrompt';
import type { ChatEntry } from './chat/useChat';
import { useConnection } from './connection/ConnectionContext';
import { useTransferredFiles } from './files/useTransferredFiles';
import { useSession } from './ground/SessionContext';

const MINUTE_MS = 60_000;

/** In the phone's time zone, like the times of what was done. */
function localTime(ts: number): string {
  const ahead = -new Date(ts).getTimezoneOffset();
  const there = new Date(ts + ahead * MINUTE_MS).toISOString().replace('Z', '');
  const offset = new Date(Math.abs(ahead) * MINUTE_MS).toISOString().slice(11, 16);
  return `${there}${ahead < 0 ? '-' : '+'}${offset}`;
}

/** A new diagnosis empties the sheet's thread, but takes nothing back that was done before. */
function recorded(before: readonly CopilotThreadItem[], thread: readonly CopilotThreadItem[]) {
  const items = new Map([...before, ...thread].map((item) => [item.id, item]));
  return [...items.values()];
}

export function useSessionDigest(chat: readonly ChatEntry[]) {
  const { hostId, status } = useSession();
  const { connectedSince } = useConnection();
  const transferredFiles = useTransferredFiles();
  const [copilotThread, setThread] = useState<readonly CopilotThreadItem[]>([]);
  const [procMgrActions, setActions] = useState<readonly ProcMgrAction[]>([]);
  const [scriptsExecuted, setScripts] = useState<readonly ScriptExecution[]>([]);
  const [endedAt, setEndedAt] = useState<number | null>(null);

  // A lost session may be given up much later, when its viewer comes back to the app.
  const isLost = status !== 'connecting' && status !== 'connected';
  useEffect(() => setEndedAt(isLost ? Date.now() : null), [isLost]);

  const buildDigest = (): SessionDigest => {
    const end = endedAt ?? Date.now();
    const start = connectedSince ?? end;
    return {
      machineId: hostId,
      durationSeconds: Math.round((end - start) / 1000),
      startedAt: localTime(start),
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
    onThreadChange: (thread: readonly CopilotThreadItem[]) =>
      setThread((before) => recorded(before, thread)),
    onAction: (action: ProcMgrAction) => setActions((before) => [...before, action]),
    onExecuted: (run: ScriptExecution, before?: ScriptExecution) =>
      setScripts((all) => [...all.filter((one) => one !== before), run]),
  };
}
