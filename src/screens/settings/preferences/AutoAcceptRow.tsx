// Whether this device lets its own account in without asking. It opens its card, in an account's
// settings and in a client station's, which explain it differently.
import { useAutoAccept } from '#/host/useAutoAccept';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { SwitchRow } from '#/ui/SwitchRow';

export function AutoAcceptRow({ explanation }: { explanation: TextKey }) {
  const t = useTexts();
  const [isOn, turn] = useAutoAccept();
  return (
    <SwitchRow
      first
      icon="shield-checkmark-outline"
      label={t('settings.autoAccept')}
      sublabel={t(explanation)}
      value={isOn}
      onChange={turn}
    />
  );
}
