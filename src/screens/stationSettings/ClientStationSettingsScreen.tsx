import { useTexts } from '#/i18n/i18n';
import { AutoAcceptRow } from '../settings/preferences/AutoAcceptRow';
import { LanguageSection } from '../settings/preferences/LanguageSection';
import { FormPage } from '../shared/FormPage';
import { RowCard, Section } from '../shared/Section';
import { TechnicianCard } from './TechnicianCard';

type ScreenProps = { onBack: () => void; onOpenDevices: () => void };

export function ClientStationSettingsScreen({ onBack, onOpenDevices }: ScreenProps) {
  const t = useTexts();
  return (
    <FormPage
      title={t('clientStation.settingsTitle')}
      onBack={onBack}
      backLabel={t('settings.backA11y')}
    >
      <LanguageSection />
      <Section label={t('settings.connectionSection')}>
        <RowCard>
          <AutoAcceptRow explanation="clientStation.autoAcceptOwnerSub" />
        </RowCard>
      </Section>
      <Section label={t('clientStation.technicianSection')}>
        <TechnicianCard onOpenDevices={onOpenDevices} />
      </Section>
    </FormPage>
  );
}
