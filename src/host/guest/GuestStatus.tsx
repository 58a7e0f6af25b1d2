// How the guest's sharing stands: who is in and what they can do, or why nobody can come.
import { StyleSheet } from 'react-native';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { PrimaryButton } from '#/ui/PrimaryButton';
import type { AccessibilityControl } from '../accessibility/useAccessibilityControl';
import { ChatButton } from '../chat/ChatButton';
import type { MobileHostState } from '../ground/hostState';
import { BrandLine } from '../parts/BrandLine';
import { Chips } from '../parts/Chips';
import { NoticeCard, StateCard } from '../parts/cards';
import { LostScreenCard } from '../parts/LostScreenCard';
import { STATUS_LOOKS } from '../screen/StatusCard';

type GuestStatusProps = { host: MobileHostState; control: AccessibilityControl };

export function GuestStatus({ host, control }: GuestStatusProps) {
  const t = useTexts();
  const { status, error, guestBranding, viewerCount } = host;

  if (host.captureDeclined || (status === 'error' && error)) {
    return (
      <NoticeCard level={error ? 'error' : 'info'} text={error ?? t('host.captureDenied')}>
        <PrimaryButton
          variant="ghost"
          icon="refresh"
          label={t('guest.retry')}
          onPress={() => void host.start()}
        />
      </NoticeCard>
    );
  }

  switch (status) {
    case 'viewer-connected': {
      const company = (
        <>
          <Chips {...host} clientId={null} />
          <ChatButton host={host} variant="ghost" />
        </>
      );
      if (host.isScreenLost) return <LostScreenCard host={host}>{company}</LostScreenCard>;
      const isControlled = control.enabled && viewerCount > host.viewOnlyCount;
      const sub = isControlled ? 'guest.connectedHint' : 'host.statusSub_viewer-connected';
      return (
        <StateCard
          main
          {...STATUS_LOOKS[status]}
          title={t('guest.connectedBanner', { count: viewerCount })}
          subtitle={t(sub, { context: DEVICE_CTX })}
        >
          {guestBranding && (
            <BrandLine
              branding={guestBranding}
              says="branding.guestServicedBy"
              logoSize={styles.logo}
            />
          )}
          {company}
        </StateCard>
      );
    }
    case 'online':
      if (host.isScreenLost) return <LostScreenCard host={host} />;
      return (
        <StateCard spoken icon="phone-portrait-outline" tone="live" title={t('guest.waiting')} />
      );
    case 'reconnecting':
    case 'offline':
      return <StateCard spoken {...STATUS_LOOKS[status]} title={t(`host.status_${status}`)} />;
    default:
      return <StateCard spoken {...STATUS_LOOKS.starting} title={t('guest.creating')} />;
  }
}

const styles = StyleSheet.create({ logo: { width: 60, height: 22 } });
