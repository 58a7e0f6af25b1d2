// The assistant of an organisation, and the outside AI service that it may use. The lab reaches no
// such service: its own assistant follows a script.
import { asList, asObject, asText } from '../../src/common/json.ts';
import { type Call, mayText, needText, Refusal, type Route, route } from '../web/Router.ts';
import { nextTurn, summaryOf } from './diagnosis.ts';
import { callersOf } from './identify.ts';
import { organizationFor } from './organizations.ts';
import type { Account, Role } from './records.ts';
import type { World } from './World.ts';

/** The one provider that the lab reaches. It takes every key that begins with "lab-". */
export const LAB_PROVIDER = 'https://ai.tresolva.example/v1';
/**
 * Both the list that the app is offered and the connection test below draw on these, so a model
 * added here is known to both.
 */
const LAB_MODELS = [
  { id: 'lab-small', label: 'Lab small' },
  { id: 'lab-large', label: 'Lab large' },
];
const UNREACHED = `The lab reaches no AI service but ${LAB_PROVIDER}.`;
const WRONG_KEY = 'The keys of this provider begin with "lab-".';

/**
 * Trailing slashes and capitals don't count: an address that ends in "/V1//" matches one that ends
 * in "/v1". `LAB_PROVIDER` itself must therefore stay in lower case and without a slash at its
 * end. A missing address gives false.
 */
const isLabProvider = (address: string | null | undefined) =>
  address?.replace(/\/+$/, '').toLowerCase() === LAB_PROVIDER;
/**
 * The comparison with `true` turns the `undefined` of a missing key into false. Capitals matter
 * here, so "LAB-1" is no such key.
 */
const isLabKey = (key: string | null | undefined) => key?.startsWith('lab-') === true;

const SHORTEST_KEY = 8;

export function assistantRoutes(world: World): Route[] {
  const { user } = callersOf(world);

  // Finds the organisation by the `:id` in the path, for the roles given. The routes use the
  // result without a check of their own, so a caller without access has to be stopped by a throw
  // in here.
  const named = (call: Call, account: Account, roles: Role[]) =>
    organizationFor(world, account, call.part('id'), roles);

  return [
    // None of its own: the app then offers the ones that it knows.
    route('GET', '/assistant/llm-providers', user, () => ({ providers: [] })),

    route('GET', '/assistant/organizations/:id/llm-config', user, (call, { account }) => {
      const { provider } = named(call, account, ['owner']);
      // Without a provider the defaults turn all three into null, so the answer has the same shape
      // either way. The key itself is not sent back, only whether there is one.
      const { baseUrl = null, model = null, dialect = null } = provider ?? {};
      return { hasKey: provider !== null, baseUrl, model, dialect };
    }),

    route('POST', '/assistant/organizations/:id/llm-key', user, (call, { account }) => {
      const organization = named(call, account, ['owner']);
      const apiKey = needText(call, 'apiKey');
      const baseUrl = mayText(call, 'baseUrl');
      const model = mayText(call, 'model');
      // The two null checks differ exactly when one of address and model is given without the
      // other. Both or neither pass; an address alone is refused.
      if (apiKey.length < SHORTEST_KEY || (baseUrl === null) !== (model === null)) {
        throw new Refusal(400, 'A key, and an address and a model together or not at all.');
      }
      // Replaces the whole record, so an address, model or dialect that the call leaves out
      // becomes null instead of keeping its old value. Whether the key suits the provider isn't
      // checked here: one without "lab-" is stored, and the test route then reports it.
      organization.provider = { apiKey, baseUrl, model, dialect: mayText(call, 'dialect') };
    }),

    route('DELETE', '/assistant/organizations/:id/llm-key', user, (call, { account }) => {
      named(call, account, ['owner']).provider = null;
    }),

    route('POST', '/assistant/organizations/:id/llm-models', user, (call, { account }) => {
      const { provider } = named(call, account, ['owner']);
      const apiKey = mayText(call, 'apiKey');
      // The stored key goes to the stored address and to no other.
      const asked = apiKey ? { apiKey, baseUrl: mayText(call, 'baseUrl') } : provider;
      // Also catches the case with neither a typed nor a stored key, and that of a typed key
      // without an address: in both there is no address to match.
      if (!isLabProvider(asked?.baseUrl)) throw new Refusal(503, UNREACHED);
      if (!isLabKey(asked?.apiKey)) throw new Refusal(400, WRONG_KEY);
      return { models: LAB_MODELS };
    }),

    route('POST', '/assistant/organizations/:id/llm-config/test', user, (call, { account }) => {
      // Problems with the settings come back as `ok: false` in a successful answer, not as a
      // refusal. With no provider stored, all three are `undefined` and the first check answers.
      const { baseUrl, apiKey, model } = named(call, account, ['owner']).provider ?? {};
      if (!isLabProvider(baseUrl)) return { ok: false, error: UNREACHED };
      if (!isLabKey(apiKey)) return { ok: false, error: WRONG_KEY };
      const isKnown = LAB_MODELS.some(({ id }) => id === model);
      return isKnown ? { ok: true, model } : { ok: false, error: 'There is no such model.' };
    }),

    route('POST', '/assistant/agent/turn', user, (call, { account }) => {
      organizationFor(world, account, needText(call, 'organizationId'), ['owner', 'admin']);
      // Keeps the texts of the user in their order and drops everything else, since an empty list
      // adds nothing in `flatMap`. From user "It is slow", assistant "Since when?", user "Today"
      // it makes ["It is slow", "Today"]. A missing list gives an empty one.
      const said = (asList(call.body.messages) ?? []).flatMap((message) => {
        const { role, content } = asObject(message) ?? {};
        return role === 'user' ? (asText(content) ?? []) : [];
      });
      // Refuses both an empty list and a last text that is empty.
      if (!said.at(-1)) throw new Refusal(400, 'There is no question.');
      // This route stores nothing between calls, so `nextTurn` gets all that the user has said so
      // far, not just the latest text.
      return { message: nextTurn(said, mayText(call, 'hostPlatform'), world.habits) };
    }),

    route('POST', '/assistant/organizations/:id/summary', user, (call, { account }) => {
      // Called only for its check of the role; the organisation itself isn't needed.
      named(call, account, ['owner', 'admin']);
      return { summary: summaryOf(needText(call, 'digest')) };
    }),
  ];
}
