// Which app this is.
import { APP_VERSION } from '#/build/edition';
import { useTexts } from '#/i18n/i18n';
import { Row } from '#/ui/Row';
import { RowCard, Section } from '../../shared/Section';

/**
 * Name and publisher come through the texts like the labels beside them, while the version is a
 * constant of the build. Nothing here is pressed or kept, so the section has no state.
 */
export function AboutSection() {
  const t = useTexts();
  return (
    <Section label={t('settings.about')}>
      <RowCard>
        <Row
          first
          icon="phone-portrait-outline"
          label={t('settings.appLabel')}
          value={t('common.appName')}
        />
        <Row
          icon="business-outline"
          label={t('settings.publisherLabel')}
          value={t('common.publisher')}
        />
        <Row icon="pricetag-outline" label={t('settings.versionLabel')} value={APP_VERSION} />
      </RowCard>
    </Section>
  );
}
