// Android may offer to film a single app. Before it asks, the user is told to choose the whole screen.
import { translate } from '#/i18n/i18n';
import { apiLevel } from '#/platform/device/deviceFacts';
import { loadSettings, patchSettings } from '#/settings/settingsStore';
import { showDialog } from './dialogs';

const FIRST_LEVEL_WITH_CHOICE = 34;

/** Gives whether to go on. `remember` keeps that the user doesn't want to be told again. */
export function ensureFullScreenCaptureHint(
  dismissed: boolean,
  remember: () => void,
  until: AbortSignal,
): Promise<boolean> {
  if (dismissed || (apiLevel ?? 0) < FIRST_LEVEL_WITH_CHOICE) return Promise.resolve(true);
  return new Promise((resolve) => {
    if (until.aborted) return resolve(false);
    until.addEventListener('abort', () => resolve(false));
    showDialog({
      until,
      title: translate('capture.hintTitle'),
      message: translate('capture.hintBody'),
      dismissable: false,
      buttons: [
        {
          label: translate('capture.hintNever'),
          style: 'cancel',
          onPress: () => {
            remember();
            resolve(true);
          },
        },
        { label: translate('capture.hintContinue'), onPress: () => resolve(true) },
      ],
    });
  });
}

/** The same, by what the stored settings say. */
export async function askCaptureHint(until: AbortSignal): Promise<boolean> {
  const { captureHintDismissed } = await loadSettings();
  const remember = () => void patchSettings({ captureHintDismissed: true }).catch(() => undefined);
  return ensureFullScreenCaptureHint(captureHintDismissed, remember, until);
}
