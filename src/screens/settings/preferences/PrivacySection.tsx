// Whether a viewer may dim this device's screen. The right is given on a page of the system.
import { useEffect, useState } from 'react';
import { useTexts } from '#/i18n/i18n';
import { onAppActiveChange } from '#/platform/device/appState';
import { ScreenPrivacy } from '#/platform/window/ScreenPrivacy';
import { Row } from '#/ui/Row';
import { useColors } from '#/ui/theme';
import { RowCard, Section } from '../../shared/Section';

export function PrivacySection() {
  const t = useTexts();
  const { accent } = useColors();
  // Shown as denied until the first answer arrives.
  const [isGranted, setGranted] = useState(false);

  // The right changes outside the app, on the system's page, and pressing the row reports nothing
  // back to this state. So it is read once on mounting and again whenever the app becomes active.
  // What `onAppActiveChange` returns is handed to React as the effect's cleanup.
  useEffect(() => {
    const read = () => void ScreenPrivacy.isWriteSettingsGranted().then(setGranted);
    read();
    return onAppActiveChange((isActive) => isActive && read());
  }, []);

  return (
    <Section label={t('settings.privacySection')}>
      <RowCard>
        <Row
          first
          icon="eye-off-outline"
          label={t('settings.allowScreenDim')}
          sublabel={t('settings.allowScreenDimSub')}
          value={t(isGranted ? 'settings.writeSettingsGranted' : 'settings.writeSettingsDenied')}
          valueColor={isGranted ? accent : undefined}
          disabled={!ScreenPrivacy.isAvailable}
          onPress={() => void ScreenPrivacy.requestWriteSettings()}
        />
      </RowCard>
    </Section>
  );
}
