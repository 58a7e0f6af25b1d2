/*
 * Lays out the settings as one form page of sections. The memberships are read here and filtered
 * into two lists, which decide whether the branding and the key section appear and which
 * organizations they get. The other sections take nothing from this screen.
 */
import { apiGetOrganizations, eligibleBrandingOrgs, eligibleByoKeyOrgs } from '#/api/organizations';
import { useTexts } from '#/i18n/i18n';
import { FormPage } from '../shared/FormPage';
import { useAccountRead } from '../shared/useAccountRead';
import { AccountSection } from './account/AccountSection';
import { AiKeySection } from './aiKey/AiKeySection';
import { BrandingSection } from './branding/BrandingSection';
import { AboutSection } from './preferences/AboutSection';
import { LanguageSection } from './preferences/LanguageSection';
import { PreferenceSections } from './preferences/PreferenceSections';
import { PrivacySection } from './preferences/PrivacySection';
import { SessionLogSection } from './sessionLog/SessionLogSection';
import { TwoFactorSection } from './twoFactor/TwoFactorSection';

export function SettingsScreen({ onBack }: { onBack: () => void }) {
  const t = useTexts();
  const memberships = useAccountRead(apiGetOrganizations, []).value;
  // The two filters are independent: a membership may pass both, one or neither. A section is left
  // out when its list is empty, so it need not handle a user without a fitting organization.
  const branded = eligibleBrandingOrgs(memberships);
  const owned = eligibleByoKeyOrgs(memberships);
  return (
    <FormPage title={t('settings.title')} onBack={onBack} backLabel={t('settings.backA11y')}>
      <PreferenceSections />
      <PrivacySection />
      <SessionLogSection />
      <LanguageSection />
      <AccountSection />
      {branded.length > 0 && <BrandingSection memberships={branded} />}
      {owned.length > 0 && <AiKeySection memberships={owned} />}
      <TwoFactorSection />
      <AboutSection />
    </FormPage>
  );
}
