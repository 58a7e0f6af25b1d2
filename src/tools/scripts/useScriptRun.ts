// Runs one script of the library at a time, and has each run recorded: for the summary and the audit.
import { useState } from 'react';
import { reportScriptExecuted } from '#/api/auditLog';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';
import { exitOf, type Outcome } from '../shared/outcome';
import { runScript } from '../shared/runScript';
import type { PredefinedScript } from './predefinedScripts';

/** Without `success` it has only begun; null where nobody knows: the answer didn't come. */
export type ScriptExecution = { name: string; ts: number; success?: boolean | null };

/** A script as its card asks about it, under the name that it shows. */
export type Runnable = Pick<PredefinedScript, 'script' | 'risk' | 'warningKey'> & {
  name: string;
  source: 'library' | 'personal';
};

type Output = { run: object; name: string; outcome: Outcome<RemoteCommandResult> };

/** Takes the place of what was told of the same run before. */
export type OnExecuted = (run: ScriptExecution, before?: ScriptExecution) => void;

const NAME_CUT = 120;

function sanitizeScriptName(name: string): string {
  const letters = [...name].map((letter) => (letter < ' ' || letter === '\x7f' ? ' ' : letter));
  return letters.join('').trim().slice(0, NAME_CUT);
}

export function useScriptRun(machineClientId: string, onExecuted: OnExecuted) {
  /** The run that is waited for; aborted once it isn't any more. */
  const [awaited, setAwaited] = useState<AbortController | null>(null);
  /** Newest first. A late answer takes the place of no other script's. */
  const [outputs, setOutputs] = useState<readonly Output[]>([]);

  const run = async (client: BorrowedClient, { script, source, risk, ...shown }: Runnable) => {
    if (awaited) return;
    const name = sanitizeScriptName(shown.name);
    const calledOff = new AbortController();
    setAwaited(calledOff);
    setOutputs([]);
    let told: ScriptExecution = { name, ts: Date.now() };
    onExecuted(told);
    const tell = (outcome: Outcome<RemoteCommandResult>) => {
      const exit = exitOf(outcome);
      const now = { name, ts: Date.now(), success: exit === null ? null : exit === 0 };
      onExecuted(now, told);
      told = now;
      const output = { run: calledOff, name, outcome };
      setOutputs((all) => [output, ...all.filter((one) => one.run !== calledOff)]);
    };

    const { heard, end } = runScript(client, 'powershell', script, calledOff.signal);
    void end.then((outcome) => {
      const exit = exitOf(outcome);
      void reportScriptExecuted({ name, source, shell: 'powershell', exit, risk, machineClientId });
      if (calledOff.signal.aborted && exit !== null) tell(outcome);
    });
    tell(await heard);
    setAwaited(null);
  };
  return {
    outputs,
    running: awaited !== null,
    run,
    /** Only of the waiting: the script goes on. */
    callOff: () => awaited?.abort(),
    clear: () => setOutputs([]),
  };
}
