// Offers the restart that a new writing direction needs.
import { useTexts } from '#/i18n/i18n';
import { reloadApp } from '#/platform/window/layoutDirection';
import { useSettings } from '#/settings/SettingsProvider';
import { LinkButton } from '#/ui/LinkButton';
import { NoticeBanner } from './NoticeBanner';

export function RestartBanner() {
  const t = useTexts();
  const { restartNeeded, setRestartNeeded } = useSettings();
  if (!restartNeeded) return null;

  const restart = () => {
    setRestartNeeded(false);
    reloadApp('changement du sens d ecriture').catch(() => setRestartNeeded(true));
  };
  return (
    <NoticeBanner title={t('settings.language')} text={t('settings.restartNeededDirection')}>
      <LinkButton label={t('common.close')} onPress={() => setRestartNeeded(false)} />
      <LinkButton label={t('settings.restartNow')} onPress={restart} />
    </NoticeBanner>
  );
}
