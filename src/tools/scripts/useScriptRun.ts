// Runs one script of the library at a time, and has each run recorded: for the summary and the audit.
import { useState } from 'react';
import { reportScriptExecuted } from '#/api/auditLog';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';
import { exitOf, type Outcome, outcomeOfWork } from '../shared/outcome';
import type { PredefinedScript } from './predefinedScripts';

/** Without `success` it has only begun; null where nobody knows: the answer didn't come. */
export type ScriptExecution = { name: string; ts: number; success?: boolean | null };

/** A script as its card asks about it, under the name that it shows. */
export type Runnable = Pick<PredefinedScript, 'script' | 'risk' | 'warningKey' | 'limitMs'> & {
  name: string;
  source: 'library' | 'personal';
};

/** Without an outcome it is still running. */
type LastRun = { name: string; outcome?: Outcome<RemoteCommandResult> };

const NAME_CUT = 120;

function sanitizeScriptName(name: string): string {
  const letters = [...name].map((letter) => (letter < ' ' || letter === '\x7f' ? ' ' : letter));
  return letters.join('').trim().slice(0, NAME_CUT);
}

export function useScriptRun(machineClientId: string, onExecuted: (run: ScriptExecution) => void) {
  const [last, setLast] = useState<LastRun | null>(null);
  const running = last !== null && !last.outcome;

  const run = async (
    client: BorrowedClient,
    { script, source, risk, limitMs, ...shown }: Runnable,
  ) => {
    if (running) return;
    const name = sanitizeScriptName(shown.name);
    setLast({ name });
    onExecuted({ name, ts: Date.now() });
    const outcome = await outcomeOfWork(() =>
      client.runApprovedScript('powershell', script, limitMs),
    );
    const exit = exitOf(outcome);
    onExecuted({ name, ts: Date.now(), success: exit === null ? null : exit === 0 });
    void reportScriptExecuted({ name, source, shell: 'powershell', exit, risk, machineClientId });
    setLast({ name, outcome });
  };
  return { last, running, run, clear: () => setLast(null) };
}
