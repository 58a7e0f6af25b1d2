// Says on every screen that has no words of its own for it that somebody is in this phone.
import { DEVICE_CTX } from '#/build/deviceClass';
import { whatViewersSee } from '#/host/ground/hostState';
import { useHostValues, useStopSharing } from '#/host/HostProvider';
import { useTexts } from '#/i18n/i18n';
import { LinkButton } from '#/ui/LinkButton';
import { NoticeBanner } from './NoticeBanner';

/** Without a way to the host screen, it offers Stop itself. */
export function WatchedBanner({ onOpenHost }: { onOpenHost: (() => void) | null }) {
  const t = useTexts();
  const host = useHostValues();
  const stopSharing = useStopSharing();
  const context = DEVICE_CTX;
  return (
    <NoticeBanner title={t(whatViewersSee(host), { context })}>
      {onOpenHost ? (
        <LinkButton label={t('host.bannerA11y', { context })} onPress={onOpenHost} />
      ) : (
        <LinkButton danger label={t('host.stopBtn')} onPress={() => void stopSharing()} />
      )}
    </NoticeBanner>
  );
}
