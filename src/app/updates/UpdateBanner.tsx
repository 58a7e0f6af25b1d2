// Says that a new release is there, or that this one is no longer supported.
import { useTexts } from '#/i18n/i18n';
import { openLink } from '#/platform/device/links';
import { LinkButton } from '#/ui/LinkButton';
import { NoticeBanner } from '../banners/NoticeBanner';
import type { UpdateBannerInfo } from './updateRules';

type UpdateBannerProps = {
  banner: UpdateBannerInfo;
  url: string | null;
  onDismiss: () => void;
};

export function UpdateBanner({ banner: { kind, latest }, url, onDismiss }: UpdateBannerProps) {
  const t = useTexts();
  const required = kind === 'required';
  const open = () => {
    if (url) openLink(url).catch(() => undefined);
  };
  return (
    <NoticeBanner
      title={t(required ? 'update.requiredTitle' : 'update.availableTitle')}
      text={t(required ? 'update.requiredBody' : 'update.availableBody', { version: latest })}
    >
      {!required && <LinkButton label={t('update.later')} onPress={onDismiss} />}
      <LinkButton label={t('update.open')} onPress={open} />
    </NoticeBanner>
  );
}
