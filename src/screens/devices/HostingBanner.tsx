// The way to sharing this device's own screen, which also tells whether it is shared now.
import { DEVICE_CTX, IS_TABLET } from '#/build/deviceClass';
import { type HostValues, isHostSharing, isIdOwned, whatViewersSee } from '#/host/ground/hostState';
import { useHostValues } from '#/host/HostProvider';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { useColors } from '#/ui/theme';
import { ActionCard } from './ActionCard';

function howItStands(host: HostValues): TextKey {
  if (isIdOwned(host)) return 'host.idOwnedSub';
  if (host.status !== 'online') return `host.statusSub_${host.status}`;
  return host.isScreenLost ? whatViewersSee(host) : 'host.bannerActiveSub';
}

export function HostingBanner({ onPress }: { onPress: () => void }) {
  const t = useTexts();
  const colors = useColors();
  const host = useHostValues();
  // The app's own banner then says so on every screen, and leads there too.
  if (host.viewerCount > 0) return null;
  const active = isHostSharing(host.status);
  const context = DEVICE_CTX;
  const end = <Icon name="chevron-forward" size={18} color={colors.subtext} />;
  const common = {
    label: t('host.bannerA11y', { context }),
    onPress,
    strong: 'title',
    end,
  } as const;
  return active ? (
    <ActionCard
      {...common}
      icon="radio"
      title={t('host.bannerActiveTitle')}
      text={t(howItStands(host), { context })}
      look={{ border: colors.onlineGreen, tile: colors.onlineGreen, glyph: colors.onAccent }}
    />
  ) : (
    <ActionCard
      {...common}
      icon={IS_TABLET ? 'tablet-portrait-outline' : 'phone-portrait-outline'}
      title={t('host.bannerTitle', { context })}
      text={t('host.bannerSub', { context })}
    />
  );
}
