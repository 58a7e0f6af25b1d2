// Says that nobody sees the phone any more, and lets its user show it again.
import type { ReactNode } from 'react';
import { useTexts } from '#/i18n/i18n';
import { PrimaryButton } from '#/ui/PrimaryButton';
import type { MobileHostState } from '../ground/hostState';
import { StateCard } from './cards';

type LostScreenCardProps = { host: MobileHostState; children?: ReactNode };

export function LostScreenCard({ host, children }: LostScreenCardProps) {
  const t = useTexts();
  return (
    <StateCard
      main
      icon="eye-off-outline"
      tone="danger"
      title={t('session.captureReauthStatus')}
      subtitle={t('host.statusSub_starting')}
    >
      {children}
      <PrimaryButton label={t('host.startBtn')} onPress={host.showScreenAgain} />
    </StateCard>
  );
}
