// How the sharing stands and who is in, and below it whatever stands in its way.
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { ErrorLine } from '#/ui/ErrorLine';
import type { IconName } from '#/ui/Icon';
import { PrimaryButton } from '#/ui/PrimaryButton';
import {
  type HostValues,
  isHostSharing,
  isIdOwned,
  type MobileHostState,
} from '../ground/hostState';
import type { HostStatus } from '../ground/hostStatus';
import { Chips } from '../parts/Chips';
import { NoticeCard, StateCard, type Tone } from '../parts/cards';
import { LostScreenCard } from '../parts/LostScreenCard';

export type ClientStation = {
  /** The service no longer knows this station. */
  denied: boolean;
  leaveError: string | null;
  onLeave: () => void;
};

export const STATUS_LOOKS: Record<HostStatus, { icon: IconName; tone: Tone; busy?: true }> = {
  idle: { icon: 'phone-portrait-outline', tone: 'idle' },
  starting: { icon: 'sync', tone: 'active', busy: true },
  reconnecting: { icon: 'sync', tone: 'active', busy: true },
  online: { icon: 'wifi', tone: 'active' },
  'viewer-connected': { icon: 'eye', tone: 'live' },
  offline: { icon: 'cloud-offline-outline', tone: 'danger' },
  error: { icon: 'alert-circle', tone: 'danger' },
};

export function StatusCard({ host }: { host: MobileHostState }) {
  const t = useTexts();
  const { status, shareMode, registeredElsewhere } = host;
  const key =
    status === 'viewer-connected' && shareMode === 'camera' ? 'viewer-connected_camera' : status;
  const isElsewhere = registeredElsewhere && status === 'online';
  const says = isIdOwned(host)
    ? { ...STATUS_LOOKS.offline, title: t('host.idOwnedStatus'), subtitle: t('host.idOwnedSub') }
    : {
        ...STATUS_LOOKS[status],
        title: t(`host.status_${key}`),
        subtitle: isElsewhere
          ? t('host.elsewhereSub')
          : host.hasNoLine
            ? undefined
            : t(`host.statusSub_${key}`, { context: DEVICE_CTX }),
      };
  const chips = isHostSharing(status) && <Chips {...host} />;
  if (host.isScreenLost) return <LostScreenCard host={host}>{chips}</LostScreenCard>;
  return (
    <StateCard main {...says}>
      {chips}
    </StateCard>
  );
}

type HostNoticesProps = { host: HostValues; clientStation: ClientStation | undefined };

export function HostNotices({ host, clientStation }: HostNoticesProps) {
  const t = useTexts();
  const { status, error } = host;
  const idOwned = isIdOwned(host);
  return (
    <>
      {clientStation && !clientStation.denied && (
        <NoticeCard level="info" icon="briefcase-outline" text={t('clientStation.hostIntro')}>
          <ErrorLine text={clientStation.leaveError} />
        </NoticeCard>
      )}
      {clientStation?.denied && (
        <NoticeCard
          level="warning"
          title={t('clientStation.notManagedTitle')}
          text={t('clientStation.notManagedBody')}
        >
          <ErrorLine text={clientStation.leaveError} />
          <PrimaryButton
            variant="ghost"
            label={t('clientStation.backToLogin')}
            onPress={clientStation.onLeave}
          />
        </NoticeCard>
      )}
      {host.captureDeclined && status === 'idle' && (
        <NoticeCard level="info" text={t('host.captureDenied')} />
      )}
      {idOwned && (
        <NoticeCard level="warning" title={t('host.idOwnedTitle')} text={t('host.idOwnedBody')} />
      )}
      {isHostSharing(status) && host.registeredElsewhere && !idOwned && (
        <NoticeCard
          level="warning"
          title={t('host.elsewhereTitle')}
          text={t('host.elsewhereBody')}
        />
      )}
      {status === 'error' && error && <NoticeCard level="error" text={error} />}
    </>
  );
}
