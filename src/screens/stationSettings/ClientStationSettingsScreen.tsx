// The few settings of a client station, and the door through which its technician comes in.
import { StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { useSettings } from '#/settings/SettingsProvider';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { SwitchRow } from '#/ui/SwitchRow';
import { space } from '#/ui/theme';
import { LanguageSection } from '../settings/preferences/LanguageSection';
import { RowCard, Section } from '../shared/Section';
import { TechnicianCard } from './TechnicianCard';

type ScreenProps = { onBack: () => void; onOpenDevices: () => void };

export function ClientStationSettingsScreen({ onBack, onOpenDevices }: ScreenProps) {
  const t = useTexts();
  const { settings, updateSettings } = useSettings();
  return (
    <KeyboardSafeView style={styles.screen}>
      <ScreenHeader
        title={t('clientStation.settingsTitle')}
        onBack={onBack}
        backLabel={t('settings.backA11y')}
      />
      <KeyboardSafeScrollView contentContainerStyle={styles.page}>
        <LanguageSection />
        <Section label={t('settings.connectionSection')}>
          <RowCard>
            <SwitchRow
              first
              icon="shield-checkmark-outline"
              label={t('settings.autoAccept')}
              sublabel={t('clientStation.autoAcceptOwnerSub')}
              value={settings.autoAccept}
              onChange={(autoAccept) => updateSettings({ autoAccept })}
            />
          </RowCard>
        </Section>
        <Section label={t('clientStation.technicianSection')}>
          <TechnicianCard onOpenDevices={onOpenDevices} />
        </Section>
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
    paddingBottom: space.xl,
  },
});
