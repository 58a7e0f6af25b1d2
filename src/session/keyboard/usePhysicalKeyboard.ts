// Sends the keys of an attached keyboard to the remote machine, for as long as they are meant for it.
import { useEffect, useEffectEvent } from 'react';
import { useLifetime } from '#/common/useLifetime';
import { useTexts } from '#/i18n/i18n';
import { HardwareInput } from '#/platform/input/HardwareInput';
import { useSettings } from '#/settings/SettingsProvider';
import { showDialog } from '#/ui/dialogs/dialogs';
import { useAppTakesKeys } from '../ground/textFocus';
import type { RemoteControls } from '../input/RemoteControls';
import { capturesPhysicalKeyboard } from './keyboardMode';

export function usePhysicalKeyboard(
  controls: RemoteControls,
  now: { connected: boolean; hidOpen: boolean; hardwareKeyboard: boolean },
): void {
  const isCaptured = capturesPhysicalKeyboard({ ...now, appTakesText: useAppTakesKeys() });
  useEffect(() => {
    if (!isCaptured) return;
    const stop = HardwareInput.onKey(controls.onKey);
    HardwareInput.setKeyboardCapture(true);
    return () => {
      stop();
      controls.releaseKeys();
      HardwareInput.setKeyboardCapture(false);
    };
  }, [controls, isCaptured]);

  const { settings, updateSettings } = useSettings();
  const t = useTexts();
  const until = useLifetime();
  const explainLayouts = useEffectEvent(() => {
    if (settings.physicalKeyboardLayoutPrompted) return;
    updateSettings({ physicalKeyboardLayoutPrompted: true });
    showDialog({
      title: t('session.kbLayoutPromptTitle'),
      message: t('session.kbLayoutPromptMsg'),
      buttons: [{ label: t('session.kbLayoutPromptDismiss') }],
      until,
    });
  });
  const { hardwareKeyboard } = now;
  useEffect(() => {
    if (hardwareKeyboard) explainLayouts();
  }, [hardwareKeyboard]);
}
