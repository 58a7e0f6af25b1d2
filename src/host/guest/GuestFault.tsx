// In place of the guest's cards once one of them has thrown. The sharing goes on meanwhile, and says so.
import { useTexts } from '#/i18n/i18n';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { NoticeCard, StateCard } from '../parts/cards';
import { GuestPage } from './GuestPage';

type GuestFaultProps = { viewerCount: number; onRetry: () => void };

export function GuestFault({ viewerCount, onRetry }: GuestFaultProps) {
  const t = useTexts();
  return (
    <GuestPage>
      {viewerCount > 0 && (
        <StateCard
          main
          icon="eye"
          tone="live"
          title={t('guest.connectedBanner', { count: viewerCount })}
        />
      )}
      <NoticeCard level="error" text={t('clientStation.errGeneric')}>
        <PrimaryButton variant="ghost" icon="refresh" label={t('guest.retry')} onPress={onRetry} />
      </NoticeCard>
    </GuestPage>
  );
}
