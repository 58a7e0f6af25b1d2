// Lets the assistant of an organisation work with the organisation's own key, at a provider of its
// owner's choice.
import { useEffect, useState } from 'react';
import { apiGetLlmProviders, type OrgLlmConfig } from '#/api/assistant';
import type { OrgMembership } from '#/api/organizations';
import { type Translate, useTexts } from '#/i18n/i18n';
import { Field } from '#/ui/Field';
import { LoadErrorBanner } from '#/ui/LoadErrorBanner';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { useColors } from '#/ui/theme';
import { ButtonRow, IN_ROW, MASKED, Paragraph } from '../../shared/Form';
import { Section } from '../../shared/Section';
import { OrganizationCard, type OrganizationFormProps } from '../organizations/OrganizationCard';
import { EndpointFields } from './EndpointFields';
import { type Providers, SHORTEST_KEY } from './endpoint';
import { LLM_PROVIDER_PRESETS } from './providers';
import { useAiKey } from './useAiKey';

/**
 * Holds the provider list for the form below it. `OrganizationCard` calls its child as a function
 * with the form's props, to which the list is added.
 */
export function AiKeySection({ memberships }: { memberships: readonly OrgMembership[] }) {
  const t = useTexts();
  // The presets serve from the first render on, and remain if the service lists nothing or cannot
  // be reached.
  const [providers, setProviders] = useState(LLM_PROVIDER_PRESETS);
  // The empty dependency list makes this one read per mounting, without a retry. A list that
  // arrives later replaces the presets while the form may already be open.
  useEffect(() => {
    // The second handler swallows a failed read, which would otherwise surface as an unhandled
    // rejection.
    apiGetLlmProviders().then(
      (listed) => listed.length > 0 && setProviders(listed),
      () => undefined,
    );
  }, []);
  return (
    <Section label={t('settings.byokey.title')}>
      <OrganizationCard description={t('settings.byokey.description')} memberships={memberships}>
        {(form) => <AiKeyForm {...form} providers={providers} />}
      </OrganizationCard>
    </Section>
  );
}

/**
 * The order of the tests matters: without a key, the address and the model are not mentioned even
 * if they are set. A key without an address means the default provider. With both, the text names
 * the address and the model, or an empty model if none is given.
 */
function describe({ hasKey, baseUrl, model }: OrgLlmConfig, t: Translate): string {
  if (!hasKey) return t('settings.byokey.currentNone');
  if (!baseUrl) return t('settings.byokey.currentDefaultProvider');
  return t('settings.byokey.currentCustom', { provider: baseUrl, model: model ?? '' });
}

/**
 * Takes the provider list out of the props and hands the rest to `useAiKey`, which supplies the
 * state and the actions; this component only lays them out.
 */
function AiKeyForm({ providers, ...form }: OrganizationFormProps & { providers: Providers }) {
  const t = useTexts();
  const { text } = useColors();
  const aiKey = useAiKey(form, providers);
  // `config` may be missing. Then no description shows and saving is disabled, but testing is not:
  // only a config that says there is no key rules that out. Saving also needs a typed key that
  // reaches `SHORTEST_KEY` after trimming, so blanks do not count.
  const { config, typedKey, isTesting } = aiKey;
  // This belongs to the request handed in with the form and locks the key field while it runs.
  // `isTesting` is separate, so a running test leaves that field open.
  const { busy } = form.request;

  // If the config cannot be read, a banner with a retry takes the place of the fields, and the
  // save button goes too. Testing and deleting stay on the screen.
  return (
    <>
      {aiKey.isUnreadable ? (
        <LoadErrorBanner text={t('settings.byokey.errGeneric')} onRetry={aiKey.readAgain} />
      ) : (
        <>
          {config && <Paragraph color={text}>{describe(config, t)}</Paragraph>}
          <EndpointFields aiKey={aiKey} providers={providers} />
          <Field
            {...MASKED}
            label={t('settings.byokey.keyLabel')}
            placeholder={t('settings.byokey.keyPlaceholder')}
            hint={t('settings.byokey.keyHint')}
            // No password manager is to keep it, or to put the account's password here.
            autoComplete="off"
            importantForAutofill="no"
            editable={!busy}
            value={typedKey}
            onChangeText={aiKey.setTypedKey}
          />
        </>
      )}
      <ButtonRow>
        {!aiKey.isUnreadable && (
          <PrimaryButton
            label={t(busy ? 'settings.byokey.saving' : 'settings.byokey.save')}
            loading={busy}
            disabled={!config || typedKey.trim().length < SHORTEST_KEY}
            onPress={aiKey.save}
            style={IN_ROW}
          />
        )}
        <PrimaryButton
          variant="ghost"
          label={t(isTesting ? 'settings.byokey.testing' : 'settings.byokey.test')}
          loading={isTesting}
          disabled={busy || config?.hasKey === false}
          onPress={aiKey.test}
          style={IN_ROW}
        />
        <PrimaryButton
          variant="danger"
          label={t(busy ? 'settings.byokey.deleting' : 'settings.byokey.delete')}
          disabled={busy}
          onPress={aiKey.remove}
          style={IN_ROW}
        />
      </ButtonRow>
    </>
  );
}
