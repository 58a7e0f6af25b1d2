// The provider for which an AI key is meant: its name, and for an outside one its address and model.
import { useState } from 'react';
import { useTexts } from '#/i18n/i18n';
import { ChoiceField, Field, Labelled } from '#/ui/Field';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { OptionPickerSheet } from '#/ui/pickers/OptionPickerSheet';
import { VERBATIM } from '../../shared/Form';
import type { Providers } from './endpoint';
import { PROVIDER_CUSTOM, PROVIDER_DEFAULT, presetForBaseUrl } from './providers';
import type { AiKey } from './useAiKey';

/** A longer list gets a search. */
const SEEN_AT_A_GLANCE = 8;

/**
 * Both parts are handed down whole to the model field, which needs the same hook state and the
 * same list of providers.
 */
type EndpointProps = { aiKey: AiKey; providers: Providers };

/**
 * Draws the form straight from `aiKey.endpoint` and keeps nothing of its own but whether the sheet
 * is open. With the default provider neither address nor model is shown. A listed provider shows
 * its address read-only, and the custom one unlocks it and adds the dialect.
 */
export function EndpointFields({ aiKey, providers }: EndpointProps) {
  const t = useTexts();
  const [isOpen, setOpen] = useState(false);
  const { provider, baseUrl } = aiKey.endpoint;
  // Kept apart from the list because it is also the fallback for the label: a provider that is in
  // no option, say one that has left `providers`, is shown as custom.
  const custom = { code: PROVIDER_CUSTOM, label: t('settings.byokey.providerCustom') };
  // The order is that of the sheet: the service's own provider first, the custom one last. With
  // the twelve presets of `providers.ts` this makes 14 options, more than 8, so the sheet gets its
  // search.
  const options = [
    { code: PROVIDER_DEFAULT, label: t('settings.byokey.providerDefault') },
    ...providers.map(({ id, label }) => ({ code: id, label })),
    custom,
  ];
  return (
    <>
      <Labelled label={t('settings.byokey.provider')}>
        <ChoiceField
          prompt={t('settings.byokey.selectProvider')}
          value={(options.find(({ code }) => code === provider) ?? custom).label}
          onPress={() => setOpen(true)}
        />
        <OptionPickerSheet
          visible={isOpen}
          title={t('settings.byokey.provider')}
          options={options}
          selected={provider}
          searchable={options.length > SEEN_AT_A_GLANCE}
          searchPlaceholder={t('settings.byokey.searchProvider')}
          onSelect={aiKey.chooseProvider}
          onClose={() => setOpen(false)}
        />
      </Labelled>
      {provider !== PROVIDER_DEFAULT && (
        <>
          <Field
            {...VERBATIM}
            label={t('settings.byokey.baseUrlLabel')}
            placeholder={t('settings.byokey.baseUrlPlaceholder')}
            hint={t('settings.byokey.baseUrlHint')}
            inputMode="url"
            editable={provider === PROVIDER_CUSTOM}
            value={baseUrl}
            onChangeText={(text) => aiKey.changeAddress({ baseUrl: text })}
          />
          {provider === PROVIDER_CUSTOM && <DialectField aiKey={aiKey} />}
          <ModelField aiKey={aiKey} providers={providers} />
        </>
      )}
    </>
  );
}

/**
 * Shown for the custom provider alone, since `dialectOf` reads `customDialect` in that case only;
 * a listed provider brings its own dialect.
 */
function DialectField({ aiKey }: { aiKey: AiKey }) {
  const t = useTexts();
  const [isOpen, setOpen] = useState(false);
  const { customDialect } = aiKey.endpoint;
  const label = t('settings.byokey.dialect');
  // The keys double as the option codes, and their order is the order in the sheet. A further
  // dialect needs its entry here, or the field has no name to show for it.
  const names = {
    openai: t('settings.byokey.dialectOpenai'),
    anthropic: t('settings.byokey.dialectAnthropic'),
  };
  // `Object.entries` gives the codes as plain strings, so the selection is compared with
  // 'anthropic' to get a dialect back; whatever else comes counts as 'openai'. It goes through
  // `changeAddress`, which also drops the models listed so far.
  return (
    <Labelled label={label} hint={t('settings.byokey.dialectHint')}>
      <ChoiceField prompt={label} value={names[customDialect]} onPress={() => setOpen(true)} />
      <OptionPickerSheet
        visible={isOpen}
        title={label}
        options={Object.entries(names).map(([code, name]) => ({ code, label: name }))}
        selected={customDialect}
        onSelect={(code) =>
          aiKey.changeAddress({ customDialect: code === 'anthropic' ? code : 'openai' })
        }
        onClose={() => setOpen(false)}
      />
    </Labelled>
  );
}

/**
 * Two forms of one value: typed freely or picked from a list. Which one is shown lives in the
 * hook, because `listModels` itself switches to typing when no list can be had, and opens the
 * sheet once models have come.
 */
function ModelField({ aiKey, providers }: EndpointProps) {
  const t = useTexts();
  const { endpoint, models, isListing, typesModel } = aiKey;
  const label = t('settings.byokey.modelLabel');
  const hint = t('settings.byokey.modelHint');
  const load = isListing ? 'settings.byokey.modelsLoading' : 'settings.byokey.modelsLoad';

  // `typesModel` is still the value of this render after the setter has been called. So true means
  // that the user is leaving the free text, and the list is asked for at once; the way to free
  // text asks for nothing.
  const switchForm = () => {
    aiKey.setTypesModel(!typesModel);
    if (typesModel) aiKey.listModels();
  };

  // Pressing the field opens the sheet if models are there, and otherwise asks for them. The
  // placeholder follows the address, not the chosen provider: a custom address equal to OpenAI's
  // suggests 'gpt-4o', an unknown one nothing.
  return (
    <>
      {typesModel ? (
        <Field
          {...VERBATIM}
          label={label}
          hint={hint}
          placeholder={presetForBaseUrl(endpoint.baseUrl, providers)?.defaultModel}
          value={endpoint.model}
          onChangeText={aiKey.setModel}
        />
      ) : (
        <Labelled label={label} hint={hint}>
          <ChoiceField
            prompt={t('settings.byokey.selectModel')}
            value={endpoint.model}
            loading={isListing}
            onPress={models.length > 0 ? () => aiKey.setPicksModel(true) : aiKey.listModels}
          />
        </Labelled>
      )}
      <PrimaryButton
        variant="ghost"
        label={t(typesModel || isListing ? load : 'settings.byokey.modelFree')}
        disabled={isListing}
        onPress={switchForm}
      />
      <OptionPickerSheet
        visible={aiKey.picksModel}
        title={label}
        options={models.map((model) => ({ code: model.id, label: model.label ?? model.id }))}
        selected={endpoint.model}
        searchable={models.length > SEEN_AT_A_GLANCE}
        searchPlaceholder={t('settings.byokey.searchModel')}
        onSelect={aiKey.setModel}
        onClose={() => aiKey.setPicksModel(false)}
      />
    </>
  );
}
