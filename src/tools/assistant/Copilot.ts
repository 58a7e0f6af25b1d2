// One conversation with the assistant: the thread that the technician sees, what the service is sent,
// and the one script that waits for an answer.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { type AgentMessage, apiAgentTurn } from '#/api/assistant';
import { normalizeShell, SCRIPT_NAME_CUT, type ScriptShell } from '#/api/auditLog';
import { Epoch } from '#/common/Epoch';
import { asText } from '#/common/json';
import { Store } from '#/common/Store';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';
import { type Outcome, outcomeOf } from '../shared/outcome';
import { type CopilotLoopEvent, runCopilotLoop } from './copilotLoop';
import {
  runApprovedScriptObservation,
  runScriptErrorObservation,
  runScriptRefusedObservation,
} from './observations';
import { makeReadOnlyToolRunner } from './readOnlyTools';

type Proposal = { shell: ScriptShell; script: string; why: string };

export type ToolItem = { id: number; kind: 'tool'; tool: string } & (
  | { status: 'running' }
  | { status: 'done'; observation: string }
  | { status: 'error'; error: string }
);

type ApprovalStanding =
  | { status: 'pending' | 'running' | 'refused' }
  | { status: 'done'; result: RemoteCommandResult }
  | { status: 'error'; execError: string };

export type ApprovalItem = { id: number; kind: 'approval' } & Proposal & ApprovalStanding;

export type CopilotThreadItem =
  | { id: number; kind: 'user' | 'reasoning' | 'final' | 'error'; text: string }
  | ToolItem
  | ApprovalItem;

/** `steps` are the turns that its question had used when the script was proposed. */
type CopilotApproval = Proposal & { itemId: number; steps: number };

type CopilotState = {
  thread: readonly CopilotThreadItem[];
  running: boolean;
  /** Only the newest proposal can be answered. */
  held: CopilotApproval | null;
};

type ScriptRun = { shell: ScriptShell; why: string; exit: number };

export function copilotScriptName(why: string): string {
  const words = why.replace(/\s+/g, ' ').trim();
  return `Copilote — ${words || 'script proposé'}`.slice(0, SCRIPT_NAME_CUT);
}

/** Never fails: the assistant is told of a failure as it is of a result. */
async function executeApprovedScript(
  run: (shell: ScriptShell, script: string) => Promise<RemoteCommandResult>,
  shell: ScriptShell,
  script: string,
): Promise<Outcome<RemoteCommandResult> & { observation: string }> {
  const { result, error } = await outcomeOf(() => run(shell, script));
  return result
    ? { result, observation: runApprovedScriptObservation(result) }
    : { error, observation: runScriptErrorObservation(error) };
}

/** A conversation that lasts as long as its component. */
export function useCopilot({ onScriptExecuted }: { onScriptExecuted: (run: ScriptRun) => void }) {
  const [copilot] = useState(() => new Copilot());
  const state = useSyncExternalStore(copilot.state.subscribe, copilot.state.get);
  // Once the session is over, nobody reads what the service would go on answering.
  useEffect(() => () => copilot.reset(), [copilot]);
  return {
    ...state,
    start: (client: BorrowedClient, orgId: string, text: string) =>
      copilot.start(client, orgId, text),
    approve: (client: BorrowedClient, itemId: number) =>
      copilot.approve(client, itemId, onScriptExecuted),
    reject: (client: BorrowedClient, itemId: number) => copilot.reject(client, itemId),
    reset: () => copilot.reset(),
  };
}

class Copilot {
  readonly state = new Store<CopilotState>({ thread: [], running: false, held: null });
  readonly #generation = new Epoch();
  #conversation: readonly AgentMessage[] = [];
  #orgId = '';
  #lastId = 0;

  async start(client: BorrowedClient, orgId: string, question: string): Promise<void> {
    const text = question.trim();
    if (text === '' || this.state.get().running) return;
    this.#generation.end();
    this.#orgId = orgId;
    this.#add({ id: ++this.#lastId, kind: 'user', text });
    await this.#run(client, 0, async () => text);
  }

  /** Runs the script of this card. `onExecuted` hears of it whatever happens meanwhile. */
  async approve(
    client: BorrowedClient,
    itemId: number,
    onExecuted: (run: ScriptRun) => void,
  ): Promise<void> {
    const held = this.#take(itemId, 'running');
    if (!held) return;
    const { shell, script, why } = held;
    await this.#run(client, held.steps, async () => {
      const run = client.runApprovedScript.bind(client);
      const { result, error, observation } = await executeApprovedScript(run, shell, script);
      onExecuted({ shell, why, exit: result?.exit ?? -1 });
      this.#settle(
        held,
        result ? { status: 'done', result } : { status: 'error', execError: error },
      );
      return observation;
    });
  }

  async reject(client: BorrowedClient, itemId: number): Promise<void> {
    const held = this.#take(itemId, 'refused');
    if (held) await this.#run(client, held.steps, async () => runScriptRefusedObservation());
  }

  /** A run that is under way stops at its next step, and only then can another begin. */
  reset(): void {
    this.#generation.end();
    this.#conversation = [];
    this.#set({ thread: [], held: null });
  }

  #take(itemId: number, status: 'running' | 'refused'): CopilotApproval | null {
    const { held, running } = this.state.get();
    if (running || held?.itemId !== itemId) return null;
    this.#set({ held: null });
    this.#settle(held, { status });
    return held;
  }

  /** Tells the assistant what `say` gives, and goes on from there. */
  async #run(client: BorrowedClient, initialSteps: number, say: () => Promise<string>) {
    const isCurrent = this.#generation.watch();
    this.#set({ running: true });
    try {
      const content = await say();
      const conversation = await runCopilotLoop({
        conversation: [...this.#conversation, { role: 'user', content }],
        agentTurn: (messages) => apiAgentTurn(this.#orgId, messages, client.getHostPlatform()),
        runReadOnlyTool: makeReadOnlyToolRunner(client),
        emit: (event) => isCurrent() && this.#show(event),
        initialSteps,
        isAborted: () => !isCurrent(),
      });
      if (isCurrent()) this.#conversation = conversation;
    } finally {
      this.#set({ running: false });
    }
  }

  #show(event: CopilotLoopEvent): void {
    // Nothing comes between the start of a tool and its end: that is the newest item's.
    const endsTool = event.type === 'observation' || event.type === 'tool_error';
    const id = endsTool ? this.#lastId : ++this.#lastId;
    switch (event.type) {
      case 'reasoning':
        this.#add({ id, kind: 'reasoning', text: event.reasoning });
        break;
      case 'tool_started':
        this.#add({ id, kind: 'tool', tool: event.tool, status: 'running' });
        break;
      case 'observation': {
        const { tool, observation } = event;
        this.#replace({ id, kind: 'tool', tool, status: 'done', observation });
        break;
      }
      case 'tool_error':
        this.#replace({ id, kind: 'tool', tool: event.tool, status: 'error', error: event.error });
        break;
      case 'approval': {
        const { shell, script, why } = event.call.args;
        const proposal = {
          shell: normalizeShell(shell),
          script: asText(script) ?? '',
          why: asText(why) ?? '',
        };
        this.#add({ id, kind: 'approval', ...proposal, status: 'pending' });
        this.#set({ held: { ...proposal, itemId: id, steps: event.steps } });
        break;
      }
      case 'final':
        this.#add({ id, kind: 'final', text: event.answer });
        break;
      case 'error':
        this.#add({ id, kind: 'error', text: event.error });
    }
  }

  #settle({ itemId, shell, script, why }: CopilotApproval, standing: ApprovalStanding): void {
    this.#replace({ id: itemId, kind: 'approval', shell, script, why, ...standing });
  }

  #add(item: CopilotThreadItem): void {
    this.#set({ thread: [...this.state.get().thread, item] });
  }

  #replace(item: CopilotThreadItem): void {
    this.#set({ thread: this.state.get().thread.map((one) => (one.id === item.id ? item : one)) });
  }

  #set(change: Partial<CopilotState>): void {
    this.state.set({ ...this.state.get(), ...change });
  }
}
