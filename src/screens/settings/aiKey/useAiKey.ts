// One organisation's own AI key: what the service holds, what is typed, and the calls between the two.
// The key itself is only ever sent.
import { useEffect, useState } from 'react';
import {
  apiDeleteOrgLlmKey,
  apiGetOrgLlmConfig,
  apiListOrgLlmModels,
  apiSetOrgLlmKey,
  apiTestOrgLlmConfig,
  type LlmModelEntry,
  type LlmTestResult,
  type OrgLlmConfig,
} from '#/api/assistant';
import { Epoch } from '#/common/Epoch';
import { withTimeLimit } from '#/common/timeLimit';
import { type TextKey, translate } from '#/i18n/i18n';
import { ANSWER_LIMIT_MS } from '../../shared/useLoadedList';
import { type Outcome, refusalStatus } from '../../shared/useRequest';
import type { OrganizationFormProps } from '../organizations/OrganizationCard';
import {
  configToSave,
  type Endpoint,
  endpointOf,
  modelsQuery,
  NO_KEY,
  type Providers,
  withProvider,
} from './endpoint';

/**
 * A status without an entry, null included, gets the general text in `failureText`.
 */
const REFUSALS = new Map<number | null, TextKey>([
  [400, 'settings.byokey.errBadRequest'],
  [403, 'settings.byokey.errRole'],
  [503, 'settings.byokey.errProviderUnavailable'],
]);

const failureText = (error: unknown) =>
  REFUSALS.get(refusalStatus(error)) ?? 'settings.byokey.errGeneric';

/**
 * Both results carry text keys with their values, so that `tell` can show them like any other
 * outcome.
 */
function testOutcome({ ok, model = '', error }: LlmTestResult): Outcome {
  if (ok) return { notice: 'settings.byokey.testOk', values: { model } };
  // `||` and not `??`, because a reason of mere spaces is an empty string after trimming and needs
  // the replacement too.
  const reason = error?.trim() || translate('settings.byokey.testFailedUnknown');
  return { error: 'settings.byokey.testFailed', values: { reason } };
}

export type AiKey = ReturnType<typeof useAiKey>;

export function useAiKey({ orgId, request }: OrganizationFormProps, providers: Providers) {
  const { tell, run } = request;
  /** Null while it is not known. A save replaces all of it, so it must be known by then. */
  const [config, setConfig] = useState<OrgLlmConfig | null>(null);
  // Also the switch for reading again: `readAgain` sets it to false, which makes the effect below
  // run once more.
  const [isUnreadable, setUnreadable] = useState(false);
  /** Null until the user changes something: the form shows what is stored, whenever that arrives. */
  const [edited, setEdited] = useState<Endpoint | null>(null);
  const [typedKey, setTypedKey] = useState('');
  // One state for both, so that a list can't be there and on its way at the same time.
  const [models, setModels] = useState<readonly LlmModelEntry[] | 'listing'>([]);
  const [typesModel, setTypesModel] = useState(false);
  const [picksModel, setPicksModel] = useState(false);
  const [isTesting, setTesting] = useState(false);
  // `stored` ends when the stored key changes, `listings` when the form names another provider.
  const [{ stored, listings }] = useState(() => ({ stored: new Epoch(), listings: new Epoch() }));

  // Worked out anew at each render. Until the configuration is read, `NO_KEY` stands in, and the
  // form shows the default provider with empty address and model.
  const endpoint = edited ?? endpointOf(config ?? NO_KEY, providers);
  const key = typedKey.trim();

  useEffect(() => {
    // A failed reading changes this flag and so runs the effect again; without the return it would
    // ask the service over and over.
    if (isUnreadable) return;
    const isCurrent = stored.begin();
    withTimeLimit(ANSWER_LIMIT_MS, () => apiGetOrgLlmConfig(orgId)).then(
      (read) => isCurrent() && setConfig(read),
      () => isCurrent() && setUnreadable(true),
    );
    // Answers to the previous organisation's requests must not reach the state of the next one.
    return () => {
      stored.end();
      listings.end();
    };
  }, [orgId, isUnreadable, stored, listings]);

  /** The models of one provider, listed or on their way, are not another's. */
  const moveTo = (next: Endpoint) => {
    listings.end();
    setModels([]);
    setEdited(next);
    tell(null);
  };

  const typeModel = (notice: TextKey) => {
    setTypesModel(true);
    tell({ notice });
  };
  // Ends in one of three ways: the sheet opens, the model field turns into free text, or an error
  // is told. A query that is refused in the app, such as one without an address, sends nothing.
  const listModels = () => {
    const query = modelsQuery(endpoint, key, config, providers);
    if ('error' in query) return tell(query);
    const isCurrent = listings.begin();
    tell(null);
    setModels('listing');
    apiListOrgLlmModels(orgId, query).then(
      (listed) => {
        // An ended listing must leave `models` alone, since `moveTo` has already emptied it for
        // another provider.
        if (!isCurrent()) return;
        setModels(listed);
        if (listed.length > 0) setPicksModel(true);
        else typeModel('settings.byokey.modelsEmpty');
      },
      (error: unknown) => {
        if (!isCurrent()) return;
        setModels([]);
        // Checked ahead of `failureText`, which knows 503 too but would leave the user without a
        // way to enter a model.
        if (refusalStatus(error) === 503) typeModel('settings.byokey.modelsUnavailable');
        else tell({ error: failureText(error) });
      },
    );
  };

  // Ending the epoch first keeps a reading or test of the earlier key from being taken for the new
  // state. `edited` stays, as the form already shows what was saved.
  const nowStored = (next: OrgLlmConfig, notice: TextKey) => {
    stored.end();
    setConfig(next);
    setTypedKey('');
    tell({ notice });
  };
  // The typed key is cleared only after the service has accepted it, so a failed save can be
  // repeated. For the default provider the three nulls are sent as empty strings.
  const save = () => {
    const next = configToSave(endpoint, key, providers);
    if ('error' in next) return tell(next);
    run(async () => {
      await apiSetOrgLlmKey(orgId, key, next.baseUrl ?? '', next.model ?? '', next.dialect ?? '');
      nowStored(next, 'settings.byokey.savedNotice');
    }, failureText);
  };
  const remove = () =>
    run(async () => {
      await apiDeleteOrgLlmKey(orgId);
      // `moveTo` clears the message, so it has to run before `nowStored`, which tells the notice.
      moveTo(endpointOf(NO_KEY, providers));
      setTypesModel(false);
      nowStored(NO_KEY, 'settings.byokey.deletedNotice');
    }, failureText);

  const test = async () => {
    // The result belongs to the key stored at this moment. A save or removal in the meantime ends
    // the epoch, and the result is then not told.
    const isCurrent = stored.watch();
    tell(null);
    setTesting(true);
    // A failed call is turned into an outcome as well, so the line that ends the testing state is
    // still reached.
    const outcome = await apiTestOrgLlmConfig(orgId).then(testOutcome, (error: unknown) => ({
      error: failureText(error),
    }));
    // Stands before the check, because the button must be released even when the result no longer
    // counts.
    setTesting(false);
    if (isCurrent()) tell(outcome);
  };

  return {
    config,
    // After a removal it is known, read or not.
    isUnreadable: isUnreadable && config === null,
    readAgain: () => setUnreadable(false),
    endpoint,
    typedKey,
    models: models === 'listing' ? [] : models,
    isListing: models === 'listing',
    typesModel,
    picksModel,
    isTesting,
    setTypedKey,
    setTypesModel,
    setPicksModel,
    // `withProvider` fills in address and model of a listed provider, while the custom one keeps
    // the current values as a start. The model field goes back to picking.
    chooseProvider(provider: string) {
      moveTo(withProvider(endpoint, provider, providers));
      setTypesModel(false);
    },
    changeAddress: (change: Partial<Endpoint>) => moveTo({ ...endpoint, ...change }),
    // Doesn't go through `moveTo`: another model of the same provider leaves the list valid.
    setModel: (model: string) => setEdited({ ...endpoint, model }),
    listModels,
    save,
    remove,
    test: () => void test(),
  };
}
