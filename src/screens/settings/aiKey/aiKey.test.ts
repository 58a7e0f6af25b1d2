/*
 * Checks the pure functions in tables first, and then plays whole stories on the settings screen
 * against a fake service. `STORED` serves both sides: as the result expected of a save and as the
 * answer the service gives when the configuration is read. The stories hold answers back and
 * release them later, so that the order in which things arrive is part of what is tested. Their
 * steps build on each other and can't be rearranged.
 */
import { screen } from '@testing-library/react-native';
import { ok } from '../../../../tests/unit/FakeService';
import { holdClock } from '../../../../tests/unit/holdClock';
import {
  answer,
  button,
  comeBack,
  openSettings,
  pressIn,
  shows,
  type,
} from '../../../../tests/unit/settingsPage';
import { press } from '../../../../tests/unit/wholeApp';
import { configToSave, type Endpoint, modelsQuery, NO_KEY } from './endpoint';
import { LLM_PROVIDER_PRESETS as PRESETS, providerIdForBaseUrl } from './providers';

const KEY = 'sk-12345678';
const OPENAI = 'https://api.openai.com/v1';
const STORED = { hasKey: true, baseUrl: OPENAI, model: 'gpt-4o', dialect: 'openai' } as const;
const north = (method: string, path: string) => `${method} /assistant/organizations/North/${path}`;
const MODELS = north('POST', 'llm-models');

/**
 * The dialect is 'anthropic' throughout, unlike that of the OpenAI preset, so a result shows
 * whether it came from the preset or from the form.
 */
const at = (provider: string, baseUrl: string, model = ''): Endpoint => ({
  provider,
  baseUrl,
  model,
  customDialect: 'anthropic',
});

holdClock();

// Case and trailing slashes don't matter, but a further path or a leading space makes the address
// a custom one.
test.each([
  [null, 'default'],
  [`${OPENAI.toUpperCase()}///`, 'openai'],
  [`${OPENAI}/chat`, 'custom'],
  [` ${OPENAI}`, 'custom'],
])('the address %p is that of %s', (address, id) => {
  expect(providerIdForBaseUrl(address)).toBe(id);
});

// The key has 11 characters, more than the 8 required, so the endpoint alone decides. Blank
// address and model together mean the service's own provider; an address without a model is
// refused.
test.each([
  [at('openai', OPENAI, ' gpt-4o '), STORED],
  [at('custom', OPENAI, 'gpt-4o'), { ...STORED, dialect: 'anthropic' }],
  [at('custom', ' '), { ...NO_KEY, hasKey: true }],
  [at('openai', OPENAI), { error: 'settings.byokey.errEndpointPair' }],
])('saving %j', (endpoint, expected) => {
  expect(configToSave(endpoint, KEY, PRESETS)).toEqual(expected);
});

// Without a typed key the stored one serves, and the query is empty, but only for the stored
// address. The last row has a key and still fails, because the address is checked first.
test.each([
  [at('openai', OPENAI), KEY, { apiKey: KEY, baseUrl: OPENAI, dialect: 'openai' }],
  [at('custom', `${OPENAI.toUpperCase()}/`), '', {}],
  [at('custom', 'https://elsewhere.example'), '', { error: 'settings.byokey.errModelsNeedKey' }],
  [at('custom', ''), KEY, { error: 'settings.byokey.errModelsNeedUrl' }],
])('listing the models of %j with the typed key %p', (endpoint, key, expected) => {
  expect(modelsQuery(endpoint, key, STORED, PRESETS)).toEqual(expected);
});

async function choose(provider: string) {
  await press('Choose a provider');
  await press(provider);
}

test('a typed key outlasts a new token, but no change of organisation', async () => {
  const save = 'POST /assistant/organizations/South/llm-key';
  const service = await openSettings({ [save]: ok() });
  await type('API key', 'meant-for-north');
  await pressIn('Personal AI key', 'South');
  expect(screen.getByLabelText('API key')).toHaveDisplayValue('');

  await choose('OpenAI');
  // The spaces must be gone from the key in the body below.
  await type('API key', ` ${KEY} `);
  await comeBack(service);
  // An answer that is no list must not cost the typed key either: the save below still sends it.
  service.on('GET /organizations', ok({ error: 'not a list' }));
  await comeBack(service);
  await press('Save key');
  // Address and model were never typed; choosing the provider filled them in.
  expect(service.last(save).body).toEqual({
    apiKey: KEY,
    baseUrl: OPENAI,
    model: 'gpt-4o',
    dialect: 'openai',
  });
  expect(shows(`Key saved, on ${OPENAI} (model gpt-4o).`)).toBe(true);
  expect(screen.getByLabelText('API key')).toHaveDisplayValue('');
});

test('no new key takes the place of a configuration that could not be read', async () => {
  const save = north('POST', 'llm-key');
  const service = await openSettings({ [north('GET', 'llm-config')]: 'unreachable', [save]: ok() });
  expect(screen.queryByLabelText('API key')).toBeNull();
  for (const name of ['Test', 'Remove key']) expect(button(name)).toBeEnabled();
  // With the second reading held back, a key can be typed again but not saved until the answer is
  // there.
  service.hold(north('GET', 'llm-config'));
  await press('Retry');
  await type('API key', KEY);
  expect(button('Save key')).toBeDisabled();
  await answer(service, north('GET', 'llm-config'), STORED);
  await press('Save key');
  // Nothing was edited, so address and model are those just read.
  expect(service.last(save).body).toMatchObject({ apiKey: KEY, baseUrl: OPENAI, model: 'gpt-4o' });
});

test('late answers leave the provider chosen meanwhile alone', async () => {
  const service = await openSettings({ [north('GET', 'llm-config')]: 'held' });
  // This choice counts as an edit, and from then on the form no longer follows the stored
  // configuration.
  await choose('Groq');
  await answer(service, north('GET', 'llm-config'), STORED);
  expect(shows('Groq')).toBe(true);

  await type('API key', KEY);
  await press('Choose a model');
  // Changing the provider ends the listing that is still under way, so the models of the first one
  // are dropped when they come.
  await choose('Mistral AI');
  await answer(service, MODELS, { models: [{ id: 'of-groq' }] });
  expect(shows('of-groq')).toBe(false);

  // A 503 turns the picker into a text field, which holds the default model that came with the
  // choice of provider.
  service.on(MODELS, { status: 503 });
  await press('Choose a model');
  expect(shows(/doesn't list its models/)).toBe(true);
  expect(screen.getByLabelText('Model')).toHaveDisplayValue('mistral-large-latest');
  service.on(MODELS, ok({ models: 'none' }));
  await press('Choose from the list');
  expect(shows('Something went wrong. Try again.')).toBe(true);
});

test('a test tells why it failed, and nothing of a key that was removed meanwhile', async () => {
  const check = north('POST', 'llm-config/test');
  const service = await openSettings({
    [north('GET', 'llm-config')]: ok(STORED),
    [north('DELETE', 'llm-key')]: ok(),
  });
  await press('Test');
  // A reason of nothing but spaces is trimmed to an empty one and replaced by a text of the app.
  await answer(service, check, { ok: false, error: '  ' });
  expect(shows('Test failed: the provider gave no reason')).toBe(true);

  await press('Test');
  await press('Remove key');
  await answer(service, check, { ok: true, model: 'gpt-4o' });
  // The notice of the removal still stands, so the late success has not been told, and the form is
  // back at the default provider, which has no address field.
  expect([shows(/^AI key removed/), shows(/^No key saved/), shows('API address')]).toEqual([
    true,
    true,
    false,
  ]);
  expect(button('Test')).toBeDisabled();
});
