// Which app this is.
import { APP_VERSION } from '#/build/edition';
import { useTexts } from '#/i18n/i18n';
import { Row } from '#/ui/Row';
import { RowCard, RowValue, Section } from '../../shared/Section';

export function AboutSection() {
  const t = useTexts();
  return (
    <Section label={t('settings.about')}>
      <RowCard>
        <Row
          first
          icon="phone-portrait-outline"
          label={t('settings.appLabel')}
          right={<RowValue text={t('common.appName')} />}
        />
        <Row
          icon="business-outline"
          label={t('settings.publisherLabel')}
          right={<RowValue text={t('common.publisher')} />}
        />
        <Row
          icon="pricetag-outline"
          label={t('settings.versionLabel')}
          right={<RowValue text={APP_VERSION} />}
        />
      </RowCard>
    </Section>
  );
}
