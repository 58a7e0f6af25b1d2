// Where an organisation's AI key is to be used, as the form holds it, and what is sent of that.
import type { LlmDialect, LlmProviderPreset, OrgLlmConfig } from '#/api/assistant';
import type { TextKey } from '#/i18n/i18n';
import {
  normalisedAddress,
  PROVIDER_CUSTOM,
  PROVIDER_DEFAULT,
  presetForBaseUrl,
  providerIdForBaseUrl,
} from './providers';

export const SHORTEST_KEY = 8;

export type Providers = readonly LlmProviderPreset[];

export type Endpoint = {
  /** A listed provider's ID, `PROVIDER_DEFAULT` or `PROVIDER_CUSTOM`. */
  provider: string;
  baseUrl: string;
  model: string;
  customDialect: LlmDialect;
};

export const NO_KEY: OrgLlmConfig = { hasKey: false, baseUrl: null, model: null, dialect: null };

export function endpointOf(config: OrgLlmConfig, providers: Providers): Endpoint {
  return {
    provider: providerIdForBaseUrl(config.baseUrl, providers),
    baseUrl: config.baseUrl ?? '',
    model: config.model ?? '',
    customDialect: config.dialect ?? 'openai',
  };
}

export function withProvider(endpoint: Endpoint, provider: string, providers: Providers): Endpoint {
  if (provider === PROVIDER_CUSTOM) return { ...endpoint, provider };
  const listed = providers.find(({ id }) => id === provider);
  return {
    ...endpoint,
    provider,
    baseUrl: listed?.baseUrl ?? '',
    model: listed?.defaultModel ?? '',
  };
}

function dialectOf({ provider, baseUrl, customDialect }: Endpoint, providers: Providers) {
  if (provider === PROVIDER_CUSTOM) return customDialect;
  const listed = providers.find(({ id }) => id === provider);
  return (listed ?? presetForBaseUrl(baseUrl, providers))?.dialect ?? 'openai';
}

type Refused = { error: TextKey };

/** What the service will hold once this key, trimmed, is saved. */
export function configToSave(
  endpoint: Endpoint,
  key: string,
  providers: Providers,
): OrgLlmConfig | Refused {
  if (key.length < SHORTEST_KEY) return { error: 'settings.byokey.errTooShort' };
  const [baseUrl, model] = [endpoint.baseUrl.trim(), endpoint.model.trim()];
  if (endpoint.provider === PROVIDER_DEFAULT || (!baseUrl && !model)) {
    return { ...NO_KEY, hasKey: true };
  }
  if (!baseUrl || !model) return { error: 'settings.byokey.errEndpointPair' };
  return { hasKey: true, baseUrl, model, dialect: dialectOf(endpoint, providers) };
}

/** How the models are asked for. The stored key serves for the stored address and for no other. */
export function modelsQuery(
  endpoint: Endpoint,
  apiKey: string,
  stored: OrgLlmConfig | null,
  providers: Providers,
): { apiKey?: string; baseUrl?: string; dialect?: LlmDialect } | Refused {
  const baseUrl = endpoint.provider === PROVIDER_DEFAULT ? '' : endpoint.baseUrl.trim();
  if (!baseUrl) return { error: 'settings.byokey.errModelsNeedUrl' };
  if (apiKey) return { apiKey, baseUrl, dialect: dialectOf(endpoint, providers) };
  const isStored =
    stored?.hasKey && normalisedAddress(baseUrl) === normalisedAddress(stored.baseUrl ?? '');
  return isStored ? {} : { error: 'settings.byokey.errModelsNeedKey' };
}
