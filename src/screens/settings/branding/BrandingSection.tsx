// The logo and the colours in which an organisation shows itself to the people whom it helps.
import { ActivityIndicator, Image, StyleSheet, Text, View } from 'react-native';
import type { OrgMembership } from '#/api/organizations';
import { useTexts } from '#/i18n/i18n';
import { Hint } from '#/ui/Hint';
import { LoadErrorBanner } from '#/ui/LoadErrorBanner';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, radius, useColors } from '#/ui/theme';
import { ButtonRow, IN_ROW } from '../../shared/Form';
import { Section } from '../../shared/Section';
import { OrganizationCard, type OrganizationFormProps } from '../organizations/OrganizationCard';
import { BrandColors } from './BrandColors';
import { useBranding } from './useBranding';

/**
 * The card calls its child with the organisation and the request, and these become the props of
 * the form. `BrandingForm` is rendered as an element, not called as a function, so that its hooks
 * belong to a component of its own.
 */
export function BrandingSection({ memberships }: { memberships: readonly OrgMembership[] }) {
  const t = useTexts();
  return (
    <Section label={t('branding.settings.title')} hint={t('branding.settings.hint')}>
      <OrganizationCard description={t('branding.settings.description')} memberships={memberships}>
        {(form) => <BrandingForm {...form} />}
      </OrganizationCard>
    </Section>
  );
}

/**
 * Draws what `useBranding` holds; the changes made in the logo buttons and in `BrandColors` meet
 * in its one draft through `branding.edit`.
 */
function BrandingForm(form: OrganizationFormProps) {
  const t = useTexts();
  const branding = useBranding(form);
  const { draft, isLocked } = branding;
  const { busy } = form.request;

  // Stands after the hooks, which have to run in the same order at each render. The banner takes
  // the place of the whole form, so there is no button with which to save over a branding that
  // nobody has seen.
  if (branding.isUnreadable) {
    return (
      <LoadErrorBanner text={t('branding.settings.errGeneric')} onRetry={branding.readAgain} />
    );
  }
  // `isLocked` blocks all the controls together, while the spinners are separate: the logo button
  // has one for its own preparation, the save button one for the running request. Removing the
  // logo only empties it in the draft; the service learns of it with the next save. The button for
  // that is left out when there is no logo.
  return (
    <>
      <View>
        <ButtonRow>
          <LogoBox logo={draft.logo} isReading={branding.isReading} />
          <PrimaryButton
            variant="ghost"
            label={t('branding.settings.pickLogo')}
            loading={branding.isPreparingLogo}
            disabled={isLocked}
            onPress={branding.pick}
            style={IN_ROW}
          />
          {draft.logo !== '' && (
            <PrimaryButton
              variant="ghost"
              label={t('branding.settings.removeLogo')}
              disabled={isLocked}
              onPress={() => branding.edit({ logo: '' })}
              style={IN_ROW}
            />
          )}
        </ButtonRow>
        <Hint>{t('branding.settings.logoHint')}</Hint>
      </View>
      <BrandColors draft={draft} isLocked={isLocked} onEdit={branding.edit} />
      <ButtonRow>
        <PrimaryButton
          label={t(busy ? 'branding.settings.saving' : 'branding.settings.save')}
          loading={busy}
          disabled={isLocked}
          onPress={branding.save}
          style={IN_ROW}
        />
        <PrimaryButton
          variant="danger"
          label={t('branding.settings.delete')}
          disabled={isLocked}
          onPress={branding.remove}
          style={IN_ROW}
        />
      </ButtonRow>
    </>
  );
}

/**
 * The reading state comes first, so that "no logo" is not claimed before it is known. An empty
 * string means that there is none. The picture is hidden from screen readers.
 */
function LogoBox({ logo, isReading }: { logo: string; isReading: boolean }) {
  const t = useTexts();
  const colors = useColors();
  return (
    <View style={[styles.box, { backgroundColor: colors.inputBg, borderColor: colors.border }]}>
      {isReading ? (
        <ActivityIndicator color={colors.accent} aria-label={t('common.loading')} />
      ) : logo ? (
        <Image
          accessibilityIgnoresInvertColors
          aria-hidden
          source={{ uri: logo }}
          resizeMode="contain"
          style={styles.logo}
        />
      ) : (
        <Text style={[styles.none, { color: colors.subtext }]}>
          {t('branding.settings.noLogo')}
        </Text>
      )}
    </View>
  );
}

/**
 * The box is the logo plus a border of 1 on each side: 120 + 2 = 122 wide and 48 + 2 = 50 high.
 * The height is a minimum, so the text for a missing logo can grow with a larger font, while
 * `contain` fits logos of other proportions into the fixed frame.
 */
const styles = StyleSheet.create({
  box: {
    width: 122,
    minHeight: 50,
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: radius.sm,
    borderWidth: 1,
  },
  logo: { width: 120, height: 48 },
  none: { fontSize: font.label, textAlign: 'center' },
});
