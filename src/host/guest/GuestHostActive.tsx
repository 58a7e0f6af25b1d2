// The phone, shared for one guest session. When its user ends it, or this view goes, the session is given
// back, so its ID and code are worth nothing any more. What was written can still be read here.
import { useEffect, useEffectEvent, useState } from 'react';
import { type GuestSession, revokeGuestSession } from '#/api/guests';
import { steadyClock } from '#/common/steadyClock';
import { useTexts } from '#/i18n/i18n';
import { FaultBarrier } from '#/ui/FaultBarrier';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { AccessibilityDisclosure } from '../accessibility/AccessibilityDisclosure';
import { ControlCard } from '../accessibility/ControlCard';
import { useAccessibilityControl } from '../accessibility/useAccessibilityControl';
import { ChatButton } from '../chat/ChatButton';
import { ChatOverlays } from '../chat/ChatOverlays';
import { useMobileHostMode } from '../controller/useMobileHostMode';
import { isHostSharing } from '../ground/hostState';
import { StateCard } from '../parts/cards';
import { StopBar } from '../parts/StopBar';
import { useSecondsLeft } from '../parts/useSecondsLeft';
import { useTopInSight } from '../parts/useTopInSight';
import { ArrivedDocuments, EarlierDocuments } from '../received/ReceivedDocuments';
import { useArrivalNotice } from '../received/useArrivalNotice';
import { useBackgroundOnBackWhileSharing } from '../useBackgroundOnBackWhileSharing';
import { GuestCodeCard } from './GuestCodeCard';
import { GuestFault } from './GuestFault';
import { GuestPage } from './GuestPage';
import { GuestStatus } from './GuestStatus';

type GuestHostActiveProps = {
  session: GuestSession;
  onRecreate: () => void;
  onViewersChange: ((count: number) => void) | undefined;
};

export function GuestHostActive(props: GuestHostActiveProps) {
  const { session, onRecreate, onViewersChange } = props;
  const t = useTexts();
  const [guest] = useState(() => ({ ...session, endsAt: endOf(session), clock: steadyClock() }));
  const host = useMobileHostMode(null, false, guest);
  const control = useAccessibilityControl();
  const secondsLeft = Math.floor(useSecondsLeft(guest.endsAt, guest.clock));
  const { start, stop, viewerCount } = host;
  const [hasEnded, setEnded] = useState(false);
  const sharing = isHostSharing(host.status);
  useBackgroundOnBackWhileSharing(sharing);
  useArrivalNotice();

  useEffect(() => {
    if (hasEnded) return;
    void start();
    return () => {
      void stop();
      void revokeGuestSession(session.hostToken);
    };
  }, [start, stop, session, hasEnded]);

  const report = useEffectEvent((count: number) => onViewersChange?.(count));
  useEffect(() => report(viewerCount), [viewerCount]);
  useEffect(() => () => report(0), []);

  // Once the server has dropped a guest, its code leads nobody here any more.
  const isOver = hasEnded || secondsLeft === 0 || host.isTurnedAway;
  const hasHelper = host.status === 'viewer-connected';
  const hasFailed = host.captureDeclined || host.status === 'error';
  // ID and code come first only while they are what is needed. The session's end keeps others out, but
  // whoever is in stays: a new session would put them out, so it is offered once they have left.
  const isStatusFirst = hasHelper || (!isOver && (hasFailed || host.isScreenLost));
  const [hasFault, setFault] = useState(false);
  const page = useTopInSight(`${hasFailed} ${viewerCount}`);
  const standing = (
    <>
      <GuestStatus host={host} control={control} />
      {control.available && !control.enabled && <ControlCard control={control} />}
    </>
  );
  return (
    <>
      {hasFault ? (
        <GuestFault viewerCount={viewerCount} onRetry={() => setFault(false)} />
      ) : (
        <FaultBarrier onFault={() => setFault(true)}>
          <GuestPage
            ref={page}
            subtitle={isOver || isStatusFirst ? undefined : t('guest.subtitle')}
          >
            {isStatusFirst && standing}
            {viewerCount === 0 && host.chatLines.length > 0 && (
              <ChatButton host={host} variant="ghost" />
            )}
            <ArrivedDocuments />
            {!hasHelper && isOver && (
              <StateCard
                main
                icon={hasEnded ? 'checkmark-circle' : 'time-outline'}
                tone={hasEnded ? 'live' : 'danger'}
                title={t(hasEnded ? 'guest.endedTitle' : 'guest.expired')}
                subtitle={t('guest.expiredHint')}
              >
                <PrimaryButton icon="refresh" label={t('guest.recreate')} onPress={onRecreate} />
              </StateCard>
            )}
            {!hasHelper && !isOver && <GuestCodeCard session={session} secondsLeft={secondsLeft} />}
            {!isStatusFirst && !isOver && standing}
            <EarlierDocuments />
          </GuestPage>
        </FaultBarrier>
      )}
      {(sharing || !isOver) && (
        <StopBar icon="log-out-outline" label={t('guest.stop')} onPress={() => setEnded(true)} />
      )}
      <ChatOverlays host={host} />
      <AccessibilityDisclosure
        visible={control.disclosureVisible}
        onAccept={control.acceptDisclosure}
        onDecline={control.declineDisclosure}
      />
    </>
  );
}

/** By the time that was left, for the clock of a phone that needs help may be hours off. */
function endOf({ expiresIn, expiresAt }: GuestSession): number {
  return expiresIn > 0 ? Date.now() + expiresIn * 1000 : Date.parse(expiresAt) || 0;
}
