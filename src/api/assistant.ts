// The assistant's turns and session summaries, and an organisation's own AI provider key.
import { asList, asObject, asText, type JsonObject } from '#/common/json';
import { ApiError } from './ApiError';
import { apiFetch } from './apiClient';
import { failureText } from './failureText';

export type LlmDialect = 'openai' | 'anthropic';

export type LlmProviderPreset = {
  id: string;
  label: string;
  baseUrl: string;
  defaultModel: string;
  dialect: LlmDialect;
  /** The page on which the provider's keys are made. */
  keysUrl: string;
};

export type LlmModelEntry = { id: string; label?: string };

/**
 * Tells only whether a key is held, never the key itself. Null stands for a value that was absent
 * or not usable.
 */
export type OrgLlmConfig = {
  hasKey: boolean;
  baseUrl: string | null;
  model: string | null;
  dialect: LlmDialect | null;
};

export type LlmTestResult = { ok: boolean; model?: string; error?: string };

export type AgentMessage = { role: 'user' | 'assistant'; content: string };

export type CopilotToolCall = { tool: string; args: JsonObject };

/** A turn without a tool call is the assistant's conclusion. */
export type AssistantTurn = { reasoning?: string; answer?: string; toolCall?: CopilotToolCall };

/**
 * Both the text of an error thrown here and the mark by which `describeAssistantError` knows that
 * error again, so the two uses must share it.
 */
const DIAGNOSIS_FAILED = 'Échec du diagnostic. Réessayez.';

type LlmEndpoint = { apiKey?: string; baseUrl?: string; model?: string; dialect?: string };

/**
 * Encoding keeps an id within its own path segment: `a/b` becomes `a%2Fb`.
 */
const orgPath = (orgId: string) => `/assistant/organizations/${encodeURIComponent(orgId)}`;

/** Posts the members that are not empty. */
async function post(
  path: string,
  members: Record<string, unknown>,
  signal?: AbortSignal,
): Promise<JsonObject> {
  // Only undefined and the empty string are left out, so callers can hand over optional arguments
  // as they are; null, false and 0 would still be sent.
  const body = Object.fromEntries(
    Object.entries(members).filter(([, value]) => value !== undefined && value !== ''),
  );
  const reply = await apiFetch(path, { method: 'POST', body: JSON.stringify(body), signal });
  // An empty or unusable reply becomes an empty object, so callers can read members without a
  // check. Each of them decides whether a missing member is a failure.
  return asObject(reply) ?? {};
}

/**
 * An unknown dialect becomes undefined: the provider list then drops its entry, and the
 * configuration shows null.
 */
function dialectOf(value: unknown): LlmDialect | undefined {
  return value === 'openai' || value === 'anthropic' ? value : undefined;
}

export async function apiSetOrgLlmKey(
  orgId: string,
  apiKey: string,
  baseUrl?: string,
  model?: string,
  dialect?: string,
): Promise<void> {
  // A blank base URL, model or dialect is not sent at all, so an empty string can't be used here
  // to clear a stored value.
  await post(`${orgPath(orgId)}/llm-key`, { apiKey, baseUrl, model, dialect });
}

export async function apiDeleteOrgLlmKey(orgId: string): Promise<void> {
  await apiFetch(`${orgPath(orgId)}/llm-key`, { method: 'DELETE' });
}

export async function apiGetLlmProviders(): Promise<LlmProviderPreset[]> {
  const { providers } = asObject(await apiFetch('/assistant/llm-providers')) ?? {};
  // A reply without a list gives no providers, whereas the listing of models fails in that case.
  return (asList(providers) ?? []).flatMap((entry) => {
    const provider = asObject(entry) ?? {};
    const id = asText(provider.id);
    const dialect = dialectOf(provider.dialect);
    // An id and a known dialect are the least an entry needs. For `flatMap` an empty array adds
    // nothing, and a bare object adds one entry.
    if (!id || !dialect) return [];
    return {
      id,
      label: asText(provider.label) ?? id,
      baseUrl: asText(provider.baseUrl) ?? '',
      defaultModel: asText(provider.defaultModel) ?? '',
      dialect,
      keysUrl: asText(provider.keysUrl) ?? '',
    };
  });
}

/**
 * Sent as a POST, so that a key travels in the body and not in the URL. The endpoint's fields are
 * optional; with none given the body is an empty object.
 */
export async function apiListOrgLlmModels(
  orgId: string,
  { apiKey, baseUrl, dialect }: Omit<LlmEndpoint, 'model'> = {},
): Promise<LlmModelEntry[]> {
  const { models } = await post(`${orgPath(orgId)}/llm-models`, { apiKey, baseUrl, dialect });
  const entries = asList(models);
  // An empty list is a valid result, but a missing one must not pass for "no models".
  if (!entries) throw new Error('The service sent no list of models');
  return entries.flatMap((entry) => {
    const model = asObject(entry) ?? {};
    const id = asText(model.id);
    const label = asText(model.label);
    // Spreading an undefined or empty label adds nothing, so the member is absent and not set to
    // undefined.
    return id ? { id, ...(label && { label }) } : [];
  });
}

export async function apiGetOrgLlmConfig(orgId: string): Promise<OrgLlmConfig> {
  const config = asObject(await apiFetch(`${orgPath(orgId)}/llm-config`)) ?? {};
  // Anything but a literal true counts as no key.
  return {
    hasKey: config.hasKey === true,
    baseUrl: asText(config.baseUrl) ?? null,
    model: asText(config.model) ?? null,
    dialect: dialectOf(config.dialect) ?? null,
  };
}

export async function apiTestOrgLlmConfig(orgId: string): Promise<LlmTestResult> {
  const reply = await apiFetch(`${orgPath(orgId)}/llm-config/test`, { method: 'POST' });
  const result = asObject(reply) ?? {};
  const model = asText(result.model);
  const error = asText(result.error);
  // A test that did not succeed is a normal result with `ok` false and perhaps an error text. The
  // promise rejects only when the call itself fails.
  return { ok: result.ok === true, ...(model && { model }), ...(error && { error }) };
}

/**
 * Resolves only with a turn that can be acted on: it has a tool call, a non-blank answer, or both.
 * The signal lets the caller give up the request.
 */
export async function apiAgentTurn(
  organizationId: string,
  messages: readonly AgentMessage[],
  hostPlatform?: string,
  signal?: AbortSignal,
): Promise<AssistantTurn> {
  const asked = { organizationId, messages, hostPlatform };
  const { message } = await post('/assistant/agent/turn', asked, signal);
  const turn = asObject(message) ?? {};
  const reasoning = asText(turn.reasoning);
  const answer = asText(turn.answer);
  // Some models make several calls at once. They hear what came of the first, and make the others again.
  const call = asObject(asList(turn.toolCall)?.[0] ?? turn.toolCall);
  const tool = asText(call?.tool);
  // A reply that was cut off concludes nothing.
  if (!tool && !answer?.trim()) throw new Error(DIAGNOSIS_FAILED);
  // A tool without usable arguments gets an empty object. Beside a tool call even a blank answer
  // is kept, so a caller should look for `toolCall` before it takes the answer for a conclusion.
  return {
    ...(reasoning !== undefined && { reasoning }),
    ...(answer !== undefined && { answer }),
    ...(tool && { toolCall: { tool, args: asObject(call?.args) ?? {} } }),
  };
}

/** The summary's text. */
export async function apiSessionSummary(
  organizationId: string,
  digest: string,
  machineClientId?: string,
): Promise<string> {
  const body = { organizationId, digest, machineClientId };
  const summary = asText((await post(`${orgPath(organizationId)}/summary`, body)).summary);
  // Only a summary that isn't text fails; an empty one is returned as it is.
  if (summary === undefined) throw new Error('The service sent no summary');
  return summary;
}

/** What the assistant and summary panels show of a failure. */
export function describeAssistantError(error: unknown): string {
  if (!(error instanceof ApiError)) {
    // A thrown value that is no `Error` has no message to go by, so it gets the general text, like
    // the error for a cut-off turn. Lost connections and time limits go to `failureText`.
    const isOurs = !(error instanceof Error) || error.message === DIAGNOSIS_FAILED;
    return isOurs ? DIAGNOSIS_FAILED : failureText(error);
  }
  const { status, message, detail, renewal } = error;
  // After a transient renewal failure the session may still be good, so the user isn't told to
  // sign in again. Any other 401 means that it has ended.
  if (status === 401) {
    return renewal === 'transient' ? failureText(error) : 'Session expirée — reconnectez-vous.';
  }
  // The message of a refusal is its whole body; the detail is the sentence in it. A gateway that has lost
  // the service, or waited too long for it, sends a page or a code.
  const isGateways = status === 502 || status >= 504 || message.includes('<');
  // The detail wins whatever the status. Without one, a 503 with the body "Down" shows "Down",
  // while a 524 shows the connection message, since its body is only a code.
  return detail || (isGateways ? failureText(error) : message);
}
