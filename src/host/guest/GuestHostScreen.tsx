// The whole of the quick-support edition: it gets a guest session, shares the phone under it, and offers
// a new one when that has ended.
import { useEffect, useEffectEvent, useState } from 'react';
import { errorForLog } from '#/api/ApiError';
import {
  createGuestSession,
  GuestRateLimitError,
  type GuestSession,
  revokeGuestSession,
} from '#/api/guests';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { NoticeCard, StateCard } from '../parts/cards';
import { ArrivedDocuments, EarlierDocuments } from '../received/ReceivedDocuments';
import { GuestHostActive } from './GuestHostActive';
import { GuestPage } from './GuestPage';

type Stage =
  | { name: 'creating' }
  | { name: 'failed'; text: TextKey }
  | { name: 'active'; session: GuestSession };

type GuestHostScreenProps = { onViewersChange?: (count: number) => void };

export function GuestHostScreen({ onViewersChange }: GuestHostScreenProps) {
  const t = useTexts();
  const life = useLifetime();
  const [stage, setStage] = useState<Stage>({ name: 'creating' });
  useSecondTapShield(stage.name);

  const create = useEffectEvent(async () => {
    const next = await obtainSession();
    if (!life.aborted) setStage(next);
    else if (next.name === 'active') void revokeGuestSession(next.session.hostToken);
  });
  const isCreating = stage.name === 'creating';
  useEffect(() => {
    if (isCreating) void create();
  }, [isCreating]);
  const createAnew = () => setStage({ name: 'creating' });

  if (stage.name === 'active') {
    return (
      <GuestHostActive
        session={stage.session}
        onRecreate={createAnew}
        onViewersChange={onViewersChange}
      />
    );
  }
  return (
    <GuestPage>
      {isCreating && <StateCard main busy icon="sync" tone="active" title={t('guest.creating')} />}
      {stage.name === 'failed' && (
        <NoticeCard level="error" text={t(stage.text)}>
          <PrimaryButton icon="refresh" label={t('guest.retry')} onPress={createAnew} />
        </NoticeCard>
      )}
      <ArrivedDocuments />
      <EarlierDocuments />
    </GuestPage>
  );
}

async function obtainSession(): Promise<Stage> {
  try {
    return { name: 'active', session: await createGuestSession() };
  } catch (error) {
    console.warn('[Guest] session creation failed:', errorForLog(error));
    const isTooMany = error instanceof GuestRateLimitError;
    return { name: 'failed', text: isTooMany ? 'guest.errTooMany' : 'guest.errCreate' };
  }
}
