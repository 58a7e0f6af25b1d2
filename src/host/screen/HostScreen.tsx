// The screen on which the phone's user shares it: in an account behind the device list, on a client
// station as its home. It holds no connection: sharing goes on when it is left.
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { PAGE_COLUMN } from '#/ui/pageColumn';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { space, useColors } from '#/ui/theme';
import { ChatButton } from '../chat/ChatButton';
import { type HostValues, isHostSharing } from '../ground/hostState';
import { useHost } from '../HostProvider';
import { StopBar } from '../parts/StopBar';
import { useTopInSight } from '../parts/useTopInSight';
import { ArrivedDocuments } from '../received/ReceivedDocuments';
import { useBackgroundOnBackWhileSharing } from '../useBackgroundOnBackWhileSharing';
import { SafetyCodeCard } from './SafetyCodeCard';
import { SessionActivity } from './SessionActivity';
import { SetUp } from './SetUp';
import { SharingActions } from './SharingActions';
import { StartForm, useStartChoices } from './StartForm';
import { type ClientStation, HostNotices, StatusCard } from './StatusCard';

const TWO_COLUMNS_FROM = 840;

type HostScreenProps = {
  onBack?: () => void;
  onSettings?: () => void;
  clientStation?: ClientStation;
};

export function HostScreen({ onBack, onSettings, clientStation }: HostScreenProps) {
  const t = useTexts();
  const colors = useColors();
  const host = useHost();
  const choices = useStartChoices();
  const isWide = useWindowDimensions().width >= TWO_COLUMNS_FROM;
  const sharing = isHostSharing(host.status);
  const column = [styles.column, isWide && styles.half];
  const page = useTopInSight(`${sharing} ${host.viewerCount}`);
  // The newest listener has the back button: on a return to this screen that would be its header.
  useBackgroundOnBackWhileSharing(sharing);
  return (
    <KeyboardSafeView style={[styles.screen, { backgroundColor: colors.bg }]}>
      <ScreenHeader title={t('host.title')} onBack={onBack} backLabel={t('host.backA11y')}>
        {onSettings && (
          <IconButton
            name="settings-outline"
            accessibilityLabel={t('devices.settingsA11y')}
            onPress={onSettings}
          />
        )}
      </ScreenHeader>
      <KeyboardSafeScrollView ref={page}>
        <View style={[styles.page, isWide && styles.columns]}>
          <View style={column}>
            <StatusCard host={host} />
            <HostNotices host={host} clientStation={clientStation} />
            <ArrivedDocuments hint={t('files.savedInApp')} />
            {sharing ? (
              <>
                {codesOfViewers(host).map((shown) => (
                  <SafetyCodeCard
                    key={shown.viewerId}
                    shown={shown}
                    onDismiss={() => host.dismissSafetyCode(shown.viewerId)}
                  />
                ))}
                <SessionActivity events={host.sessionEvents} />
                <SharingActions host={host} />
              </>
            ) : (
              <>
                {host.chatLines.length > 0 && <ChatButton host={host} variant="ghost" />}
                <StartForm
                  choices={choices}
                  asksName={!clientStation}
                  disabled={clientStation?.denied ?? false}
                  onStart={host.start}
                />
              </>
            )}
          </View>
          <View style={column}>
            <SetUp host={host} />
          </View>
        </View>
      </KeyboardSafeScrollView>
      {sharing && (
        <StopBar
          icon="stop-circle-outline"
          label={t('host.stopBtn')}
          onPress={() => void host.stop()}
        />
      )}
    </KeyboardSafeView>
  );
}

/** A viewer who was let in and never came has no code to compare. */
function codesOfViewers({ hostSafetyCodes, viewers }: HostValues) {
  const isIn = new Set(viewers.map(({ viewerId }) => viewerId));
  return hostSafetyCodes.filter(({ viewerId }) => isIn.has(viewerId));
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: { ...PAGE_COLUMN, gap: space.xxl, paddingVertical: space.lg },
  columns: { maxWidth: 1100, flexDirection: 'row', alignItems: 'flex-start' },
  column: { gap: space.lg },
  half: { flex: 1 },
});
