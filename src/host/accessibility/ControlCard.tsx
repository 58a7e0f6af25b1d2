// Whether viewers can touch this phone, and the way to let them.
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { StateCard } from '../parts/cards';
import { Words } from '../parts/Words';
import { accessibilityServiceLabel } from './androidServiceLabels';
import type { AccessibilityControl } from './useAccessibilityControl';

export function ControlCard({ control }: { control: AccessibilityControl }) {
  const t = useTexts();
  const { enabled, declined, requestEnable } = control;
  const forceStopHint = <Words kind="note">{t('host.control.forceStopHint')}</Words>;
  if (enabled) {
    return (
      <StateCard
        icon="hand-left"
        tone="live"
        title={t('host.control.enabledTitle')}
        subtitle={t('host.control.enabledSub', { context: DEVICE_CTX })}
      >
        {forceStopHint}
      </StateCard>
    );
  }
  return (
    <StateCard
      icon="hand-left-outline"
      tone="danger"
      title={t(declined ? 'host.control.disclosure.declinedTitle' : 'host.control.disabledTitle')}
      subtitle={
        declined
          ? t('host.control.disclosure.declinedSub')
          : t('host.control.disabledSub', { service: accessibilityServiceLabel() })
      }
    >
      <PrimaryButton
        variant="ghost"
        icon="settings-outline"
        label={t('host.control.enableBtn')}
        onPress={requestEnable}
      />
      <Words kind="note">{t('host.control.settingsHint')}</Words>
      {forceStopHint}
    </StateCard>
  );
}
