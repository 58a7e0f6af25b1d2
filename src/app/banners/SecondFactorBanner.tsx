// Says that the account's organisation requires a second factor, and leads to where it is set up.
import { useTexts } from '#/i18n/i18n';
import { LinkButton } from '#/ui/LinkButton';
import { NoticeBanner } from './NoticeBanner';

export function SecondFactorBanner({ onOpenSettings }: { onOpenSettings: () => void }) {
  const t = useTexts();
  return (
    <NoticeBanner title={t('secondFactor.requiredTitle')} text={t('secondFactor.required')}>
      <LinkButton label={t('secondFactor.openSettings')} onPress={onOpenSettings} />
    </NoticeBanner>
  );
}
