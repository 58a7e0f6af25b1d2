// One conversation with the assistant: the thread that the technician sees, what the service is sent,
// and the one script that waits for an answer.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { type AgentMessage, apiAgentTurn } from '#/api/assistant';
import { normalizeShell, SCRIPT_NAME_CUT, type ScriptShell } from '#/api/auditLog';
import { asText } from '#/common/json';
import { Store } from '#/common/Store';
import { sleep } from '#/common/sleep';
import { wasMeant } from '#/ui/wasMeant';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';
import { LONGEST_RECONNECTION_MS } from '#/webrtc/reconnection/ReconnectController';
import { exitOf, type Outcome } from '../shared/outcome';
import { runScript } from '../shared/runScript';
import { type CopilotLoopEvent, runCopilotLoop } from './copilotLoop';
import {
  runApprovedScriptObservation,
  runScriptErrorObservation,
  runScriptLateObservation,
  runScriptRefusedObservation,
  runScriptUnansweredObservation,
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
  /** "unknown": it may have run, or still be running. */
  | { status: 'error' | 'unknown'; execError: string };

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
  /** The question that failed or was called off, to be asked again. */
  unanswered: string;
};

type ScriptRun = { shell: ScriptShell; why: string; exit: number | null };

const isRunningScript = (item: CopilotThreadItem) =>
  item.kind === 'approval' && item.status === 'running';

export function copilotScriptName(why: string): string {
  const words = why.replace(/\s+/g, ' ').trim();
  return `Copilote — ${words || 'script proposé'}`.slice(0, SCRIPT_NAME_CUT);
}

/** How the assistant and the thread are told of a script's end, whichever of the three it was. */
function endingOf(outcome: Outcome<RemoteCommandResult>): [string, ApprovalStanding] {
  if (outcome.result) {
    const { result } = outcome;
    return [runApprovedScriptObservation(result), { status: 'done', result }];
  }
  const { error: execError, reason, mayHaveRun } = outcome;
  return mayHaveRun
    ? [runScriptUnansweredObservation(reason), { status: 'unknown', execError }]
    : [runScriptErrorObservation(reason), { status: 'error', execError }];
}

/** A conversation that lasts as long as its component. */
export function useCopilot({ onScriptExecuted }: { onScriptExecuted: (run: ScriptRun) => void }) {
  const [copilot] = useState(() => new Copilot());
  const state = useSyncExternalStore(copilot.state.subscribe, copilot.state.get);
  // Once the session is over, nobody reads what the service would go on answering.
  useEffect(() => () => copilot.reset(), [copilot]);
  return {
    ...state,
    callOff: () => copilot.callOff(),
    start: (client: BorrowedClient, orgId: string, text: string) =>
      copilot.start(client, orgId, text),
    approve: (client: BorrowedClient, itemId: number) =>
      copilot.approve(client, itemId, onScriptExecuted),
    reject: (client: BorrowedClient, itemId: number) => copilot.reject(client, itemId),
    reset: () => copilot.reset(),
  };
}

/** Without a connection the assistant could look at nothing, not even at what became of its script. */
async function connectionOf(client: BorrowedClient, until: AbortSignal): Promise<void> {
  if (client.isHidOpen) return;
  const isBack = new AbortController();
  const stop = client.onHidChannelState.listen((open) => open && isBack.abort());
  await sleep(LONGEST_RECONNECTION_MS, AbortSignal.any([until, isBack.signal]));
  stop();
}

class Copilot {
  readonly state = new Store<CopilotState>({
    thread: [],
    running: false,
    held: null,
    unanswered: '',
  });
  /** Aborted once nobody wants to hear any more of it. */
  #run = new AbortController();
  /** Aborted once nobody waits for the script that runs. */
  #script = new AbortController();
  /** When that wait ended last, and the assistant went on. */
  #heardAt = Number.NEGATIVE_INFINITY;
  #conversation: readonly AgentMessage[] = [];
  /** What scripts have answered since nobody waited for them. The assistant hears it with what it is told next. */
  #lateAnswers: string[] = [];
  #orgId = '';
  #question = '';
  /** A script has run for it. */
  #isActedOn = false;
  #lastId = 0;

  async start(client: BorrowedClient, orgId: string, question: string): Promise<void> {
    const text = question.trim();
    if (text === '' || this.state.get().running) return;
    this.#orgId = orgId;
    this.#question = text;
    this.#isActedOn = false;
    this.#set({ unanswered: '' });
    this.#add({ id: ++this.#lastId, kind: 'user', text });
    await this.#goOn(client, 0, async () => text);
  }

  /** Runs the script of this card. `onExecuted` hears of it whatever happens meanwhile. */
  async approve(
    client: BorrowedClient,
    itemId: number,
    onExecuted: (run: ScriptRun) => void,
  ): Promise<void> {
    const held = this.#take(itemId, 'running');
    if (!held) return;
    this.#isActedOn = true;
    const { shell, script, why } = held;
    const lateAnswers = this.#lateAnswers;
    const calledOff = new AbortController();
    this.#script = calledOff;
    await this.#goOn(client, held.steps, async () => {
      const { heard, end } = runScript(client, shell, script, calledOff.signal);
      void end.then((outcome) => {
        const exit = exitOf(outcome);
        onExecuted({ shell, why, exit });
        if (!calledOff.signal.aborted || exit === null) return;
        const [observation, standing] = endingOf(outcome);
        this.#settle(held, standing);
        lateAnswers.push(runScriptLateObservation(script, observation));
      });
      const [observation, standing] = endingOf(await heard);
      this.#heardAt = performance.now();
      this.#settle(held, standing);
      return observation;
    });
  }

  async reject(client: BorrowedClient, itemId: number): Promise<void> {
    const held = this.#take(itemId, 'refused');
    if (held) await this.#goOn(client, held.steps, async () => runScriptRefusedObservation());
  }

  /** A script goes on without anybody waiting for it, and the assistant is told so. Else it stops thinking:
   * what it has said and seen stays, and a question for which nothing was done can be asked anew. */
  callOff(): void {
    const { thread } = this.state.get();
    if (thread.some(isRunningScript)) {
      this.#script.abort();
      return;
    }
    // It was the script that this tap, or its first half, was to call off.
    if (!wasMeant('uncovered', this.#heardAt)) return;
    this.#run.abort();
    const seen = thread.filter((item) => item.kind !== 'tool' || item.status !== 'running');
    this.#set({ thread: seen, running: false, unanswered: this.#isActedOn ? '' : this.#question });
  }

  /** A script that runs keeps its card, and only when it has ended can another question begin. */
  reset(): void {
    this.#run.abort();
    this.#conversation = [];
    this.#lateAnswers = [];
    const thread = this.state.get().thread.filter(isRunningScript);
    this.#set({ thread, held: null, running: thread.length > 0 });
  }

  #take(itemId: number, status: 'running' | 'refused'): CopilotApproval | null {
    const { held, running } = this.state.get();
    if (running || held?.itemId !== itemId) return null;
    this.#set({ held: null });
    this.#settle(held, { status });
    return held;
  }

  /** Tells the assistant what `say` gives, and goes on from there. */
  async #goOn(client: BorrowedClient, initialSteps: number, say: () => Promise<string>) {
    const run = new AbortController();
    const { signal } = run;
    const over = new AbortController();
    const stopWatching = client.onStateChange.listen(({ status }) => {
      if (status === 'failed' || status === 'disconnected') over.abort();
    });
    this.#run = run;
    this.#set({ running: true });
    try {
      const content = await say();
      if (signal.aborted) return;
      // Called off later, the assistant still has to know of a script that has run.
      const told: AgentMessage[] = [...this.#lateAnswers.splice(0), content].map((text) => {
        return { role: 'user', content: text };
      });
      this.#conversation = [...this.#conversation, ...told];
      const until = AbortSignal.any([signal, over.signal]);
      await connectionOf(client, until);
      const look = makeReadOnlyToolRunner(client);
      const conversation = await runCopilotLoop({
        conversation: this.#conversation,
        agentTurn: (messages) =>
          apiAgentTurn(this.#orgId, messages, client.getHostPlatform(), signal),
        runReadOnlyTool: async (call) => {
          await connectionOf(client, until);
          return look(call);
        },
        emit: (event) => !signal.aborted && this.#show(event),
        initialSteps,
        isAborted: () => signal.aborted,
      });
      if (!signal.aborted) this.#conversation = conversation;
    } finally {
      stopWatching();
      if (this.#run === run) this.#set({ running: false });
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
        this.#set({ unanswered: this.#question });
    }
  }

  /** A new diagnosis may have taken the card away before a late answer comes: then that brings it back. */
  #settle({ itemId, shell, script, why }: CopilotApproval, standing: ApprovalStanding): void {
    const item = { id: itemId, kind: 'approval' as const, shell, script, why, ...standing };
    if (this.state.get().thread.some(({ id }) => id === itemId)) this.#replace(item);
    else this.#add(item);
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
