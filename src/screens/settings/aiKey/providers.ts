// The outside AI providers that the app offers where the service names none, and how an address is
// recognised as one's.
import type { LlmProviderPreset } from '#/api/assistant';

/** The service's own provider. */
export const PROVIDER_DEFAULT = 'default';
/** An address that no listed provider has. */
export const PROVIDER_CUSTOM = 'custom';

/**
 * The order is that in which the picker offers them. An `id` must differ from the others and from
 * 'default' and 'custom', since it shares one field with those. A `baseUrl` is written without a
 * trailing slash: only the address that is looked up loses its slashes. Choosing a provider copies
 * `baseUrl` and `defaultModel` into the form.
 */
export const LLM_PROVIDER_PRESETS: readonly LlmProviderPreset[] = [
  {
    id: 'openai',
    label: 'OpenAI',
    dialect: 'openai',
    defaultModel: 'gpt-4o',
    baseUrl: 'https://api.openai.com/v1',
    keysUrl: 'https://platform.openai.com/api-keys',
  },
  {
    id: 'anthropic',
    label: 'Anthropic (Claude)',
    dialect: 'anthropic',
    defaultModel: 'claude-sonnet-5',
    baseUrl: 'https://api.anthropic.com/v1',
    keysUrl: 'https://console.anthropic.com/settings/keys',
  },
  {
    id: 'google',
    label: 'Google (Gemini)',
    dialect: 'openai',
    defaultModel: 'gemini-2.5-flash',
    baseUrl: 'https://generativelanguage.googleapis.com/v1beta/openai',
    keysUrl: 'https://aistudio.google.com/apikey',
  },
  {
    id: 'mistral',
    label: 'Mistral AI',
    dialect: 'openai',
    defaultModel: 'mistral-large-latest',
    baseUrl: 'https://api.mistral.ai/v1',
    keysUrl: 'https://console.mistral.ai/api-keys',
  },
  {
    id: 'deepseek',
    label: 'DeepSeek',
    dialect: 'openai',
    defaultModel: 'deepseek-v4-pro',
    baseUrl: 'https://api.deepseek.com',
    keysUrl: 'https://platform.deepseek.com/api_keys',
  },
  {
    id: 'xai',
    label: 'xAI (Grok)',
    dialect: 'openai',
    defaultModel: 'grok-4',
    baseUrl: 'https://api.x.ai/v1',
    keysUrl: 'https://console.x.ai',
  },
  {
    id: 'groq',
    label: 'Groq',
    dialect: 'openai',
    defaultModel: 'llama-3.3-70b-versatile',
    baseUrl: 'https://api.groq.com/openai/v1',
    keysUrl: 'https://console.groq.com/keys',
  },
  {
    id: 'openrouter',
    label: 'OpenRouter',
    dialect: 'openai',
    defaultModel: 'anthropic/claude-sonnet-4.5',
    baseUrl: 'https://openrouter.ai/api/v1',
    keysUrl: 'https://openrouter.ai/keys',
  },
  {
    id: 'together',
    label: 'Together AI',
    dialect: 'openai',
    defaultModel: 'meta-llama/Llama-3.3-70B-Instruct-Turbo',
    baseUrl: 'https://api.together.xyz/v1',
    keysUrl: 'https://api.together.ai/settings/api-keys',
  },
  {
    id: 'fireworks',
    label: 'Fireworks AI',
    dialect: 'openai',
    defaultModel: 'accounts/fireworks/models/llama-v3p3-70b-instruct',
    baseUrl: 'https://api.fireworks.ai/inference/v1',
    keysUrl: 'https://app.fireworks.ai/account/api-keys',
  },
  {
    id: 'perplexity',
    label: 'Perplexity',
    dialect: 'openai',
    defaultModel: 'sonar-pro',
    baseUrl: 'https://api.perplexity.ai',
    keysUrl: 'https://www.perplexity.ai/settings/api',
  },
  {
    id: 'cohere',
    label: 'Cohere',
    dialect: 'openai',
    defaultModel: 'command-a-03-2025',
    baseUrl: 'https://api.cohere.ai/compatibility/v1',
    keysUrl: 'https://dashboard.cohere.com/api-keys',
  },
];

export const normalisedAddress = (address: string) => address.replace(/\/+$/, '').toLowerCase();

export function presetForBaseUrl(
  address: string | null | undefined,
  providers = LLM_PROVIDER_PRESETS,
): LlmProviderPreset | undefined {
  if (!address) return undefined;
  return providers.find(({ baseUrl }) => baseUrl.toLowerCase() === normalisedAddress(address));
}

/**
 * Tells three cases apart: no address is the service's own provider, a listed one gives its ID,
 * and the rest is custom.
 */
export function providerIdForBaseUrl(
  address: string | null | undefined,
  providers = LLM_PROVIDER_PRESETS,
): string {
  // Has to come before the lookup, which gives undefined for a missing address and for an unknown
  // one alike. A single space is not empty, and so ends up as custom.
  if (!address) return PROVIDER_DEFAULT;
  return presetForBaseUrl(address, providers)?.id ?? PROVIDER_CUSTOM;
}
