// Offers the restart that a new writing direction needs.
import { useStopSharing } from '#/host/HostProvider';
import { useTexts } from '#/i18n/i18n';
import { reloadApp } from '#/platform/window/layoutDirection';
import { useSettings } from '#/settings/SettingsProvider';
import { LinkButton } from '#/ui/LinkButton';
import { NoticeBanner } from './NoticeBanner';

export function RestartBanner() {
  const t = useTexts();
  const { restartNeeded, setRestartNeeded } = useSettings();
  const stopSharing = useStopSharing();
  if (!restartNeeded) return null;

  const restart = async () => {
    setRestartNeeded(false);
    // Android's capture and connections outlive a reload, after which nothing could stop them.
    await stopSharing();
    reloadApp('changement du sens d ecriture').catch(() => setRestartNeeded(true));
  };
  return (
    <NoticeBanner title={t('settings.language')} text={t('settings.restartNeededDirection')}>
      <LinkButton label={t('common.close')} onPress={() => setRestartNeeded(false)} />
      <LinkButton label={t('settings.restartNow')} onPress={() => void restart()} />
    </NoticeBanner>
  );
}
