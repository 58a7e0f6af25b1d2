// The turns of one question: ask the assistant, look at what it wants to see, tell it, and again,
// until it concludes or proposes a script.
import {
  type AgentMessage,
  type AssistantTurn,
  type CopilotToolCall,
  describeAssistantError,
} from '#/api/assistant';
import { asText } from '#/common/json';
import { outcomeOf } from '../shared/outcome';
import { failureObservation, observationMessage } from './observations';

export const READ_ONLY_TOOLS = ['collect_telemetry', 'list_directory', 'get_file_info'] as const;
const APPROVAL_TOOLS = ['run_script'];

/** For the assistant alone. */
const NO_SCRIPT =
  "Script manquant. Donne-le en un seul texte dans l'argument « script » ; rien n'a été exécuté.";
const CLIENT_MAX_STEPS = 12;
const AT_THE_LIMIT =
  "J'ai atteint la limite d'étapes de diagnostic automatique. Pose une nouvelle question ciblée pour continuer.";

export type CopilotLoopEvent =
  | { type: 'reasoning'; reasoning: string }
  | { type: 'tool_started'; tool: string }
  | { type: 'observation'; tool: string; observation: string }
  | { type: 'tool_error'; tool: string; error: string }
  | { type: 'approval'; call: CopilotToolCall; steps: number }
  | { type: 'final'; answer: string }
  | { type: 'error'; error: string };

type LoopOptions = {
  agentTurn: (conversation: readonly AgentMessage[]) => Promise<AssistantTurn>;
  runReadOnlyTool: (call: CopilotToolCall) => Promise<string>;
  conversation: readonly AgentMessage[];
  emit: (event: CopilotLoopEvent) => void;
  /** The turns that this question has used before. */
  initialSteps: number;
  isAborted: () => boolean;
};

function classifyCopilotTool(tool: string): 'approval' | 'auto' | 'unknown' {
  if (APPROVAL_TOOLS.includes(tool)) return 'approval';
  return READ_ONLY_TOOLS.some((known) => known === tool) ? 'auto' : 'unknown';
}

function serializeAssistantTurn({ reasoning, toolCall, answer }: AssistantTurn): string {
  const action = toolCall ? { tool: toolCall.tool, args: toolCall.args } : null;
  return JSON.stringify({ reasoning, action, answer: toolCall ? null : answer });
}

/** Gives the conversation as far as it came. */
export async function runCopilotLoop(options: LoopOptions): Promise<AgentMessage[]> {
  const { agentTurn, runReadOnlyTool, emit, isAborted } = options;
  const conversation = [...options.conversation];
  let steps = options.initialSteps;
  const end = (event: CopilotLoopEvent) => {
    emit(event);
    return conversation;
  };

  while (!isAborted()) {
    if (steps >= CLIENT_MAX_STEPS) return end({ type: 'final', answer: AT_THE_LIMIT });
    let turn: AssistantTurn;
    try {
      turn = await agentTurn(conversation);
    } catch (failure) {
      return end({ type: 'error', error: describeAssistantError(failure) });
    }
    if (isAborted()) break;
    if (turn.reasoning) emit({ type: 'reasoning', reasoning: turn.reasoning });
    conversation.push({ role: 'assistant', content: serializeAssistantTurn(turn) });
    steps += 1;

    const call = turn.toolCall;
    if (!call) return end({ type: 'final', answer: turn.answer ?? '' });
    const { tool } = call;
    const tell = (content: string) => conversation.push({ role: 'user', content });
    if (classifyCopilotTool(tool) === 'approval') {
      if (asText(call.args.script)?.trim()) return end({ type: 'approval', call, steps });
      tell(failureObservation(tool, NO_SCRIPT));
      continue;
    }

    emit({ type: 'tool_started', tool });
    const seen = await outcomeOf(() => runReadOnlyTool(call));
    const failed = seen.error !== undefined;
    emit(
      failed
        ? { type: 'tool_error', tool, error: seen.error }
        : { type: 'observation', tool, observation: seen.result },
    );
    if (isAborted()) break;
    tell(failed ? failureObservation(tool, seen.reason) : observationMessage(tool, seen.result));
  }
  return conversation;
}
