// The preferences of this device and everything about the signed-in account, on one page.
import { StyleSheet } from 'react-native';
import { apiGetOrganizations, eligibleBrandingOrgs, eligibleByoKeyOrgs } from '#/api/organizations';
import { useTexts } from '#/i18n/i18n';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { space } from '#/ui/theme';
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
  const branded = eligibleBrandingOrgs(memberships);
  const owned = eligibleByoKeyOrgs(memberships);
  return (
    <KeyboardSafeView style={styles.screen}>
      <ScreenHeader
        title={t('settings.title')}
        onBack={onBack}
        backLabel={t('settings.backA11y')}
      />
      <KeyboardSafeScrollView contentContainerStyle={styles.page}>
        <PreferenceSections />
        <PrivacySection />
        <SessionLogSection />
        <LanguageSection />
        <AccountSection />
        {branded.length > 0 && <BrandingSection memberships={branded} />}
        {owned.length > 0 && <AiKeySection memberships={owned} />}
        <TwoFactorSection />
        <AboutSection />
      </KeyboardSafeScrollView>
    </KeyboardSafeView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: {
    width: '100%',
    maxWidth: 680,
    alignSelf: 'center',
    gap: space.xl + space.xs,
    paddingHorizontal: space.xl,
    paddingTop: space.lg,
    paddingBottom: space.xl + 40,
  },
});
