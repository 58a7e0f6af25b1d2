// The home screen of whoever is signed in: their machines, and every way into a session with one.
import { useLayoutEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useOrgBrandingAwaited } from '#/api/useOrgBranding';
import { useSignOut } from '#/auth/useSignOut';
import { useTexts } from '#/i18n/i18n';
import { useStation } from '#/station/stationStore';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { LoadErrorBanner } from '#/ui/LoadErrorBanner';
import { LoadingPage } from '#/ui/LoadingPage';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { QrScanner } from '#/ui/QrScanner';
import { space, useColors } from '#/ui/theme';
import { useTopInset } from '#/ui/topInset';
import { useOwnClientId } from '../shared/useOwnClientId';
import { useQrScanner } from '../shared/useQrScanner';
import { PrepareClientStationSheet } from '../stationPreparation/PrepareClientStationSheet';
import { SupportPanel } from '../support/SupportPanel';
import { ConnectPanel } from './connect/ConnectPanel';
import { parseQrConnectPayload } from './connect/connectCodes';
import { connectListed } from './connect/connectListed';
import { connectScanned } from './connect/connectScanned';
import type { OnConnect } from './connect/SessionOpener';
import { useSessionOpener } from './connect/useSessionOpener';
import { HostingBanner } from './HostingBanner';
import { DeviceListHeader } from './header/DeviceListHeader';
import { useHeaderPlace } from './header/useHeaderPlace';
import { LastConnection } from './LastConnection';
import { MachineList } from './list/MachineList';
import { NoMachines } from './list/NoMachines';
import { Stillness } from './Stillness';
import { layoutFor, WIDEST } from './screenLayout';
import { useLastMachine } from './useLastMachine';
import { useMachineActions } from './useMachineActions';
import { useMachines } from './useMachines';

/** Under banners on a small phone, the panel gives way so that a machine can still be reached. */
const LEAST_LIST_HEIGHT = 120;

type DeviceListScreenProps = {
  onConnect: OnConnect;
  onSettings: () => void;
  onHost: () => void;
  onContacts: () => void;
  onHistory: () => void;
  /** Takes the client ID of the machine whose history is to show. */
  onShowInterventions: (clientId: string) => void;
};

export function DeviceListScreen({ onConnect, ...go }: DeviceListScreenProps) {
  const t = useTexts();
  const colors = useColors();
  const window = useWindowDimensions();
  const layout = layoutFor(window);
  const { sideBySide, panelWidth, listWidth, narrow, tight } = layout;
  const topInset = useTopInset();
  // On a client station nobody has an account, and what belongs to one stays closed.
  const onStation = useStation().load === 'present';
  const ownId = useOwnClientId();
  const list = useMachines();
  const { machines } = list;
  const actions = useMachineActions(list, ownId);
  const opener = useSessionOpener({ machines, ownId, onConnect });
  const qrReader = useQrScanner(parseQrConnectPayload, (clientId) =>
    connectScanned(opener, clientId),
  );
  const last = useLastMachine(machines, ownId);
  const signOut = useSignOut();
  const [sheet, setSheet] = useState<'support' | 'preparation' | null>(null);
  const [typing, setTyping] = useState(false);
  const [still] = useState(() => new Stillness());
  const isBrandingAwaited = useOrgBrandingAwaited();
  const place = useHeaderPlace(layout, typing);

  const { loadedAt, error } = list;
  // A new account soon lists this device, and still needs to hear how others come.
  const isAlone = machines.length === 1 && machines[0]?.clientId === ownId;
  const hosting = !typing && <HostingBanner onPress={go.onHost} />;
  const lastConnection = !typing && last && (
    <LastConnection
      name={last.name}
      {...still.presses(() => connectListed(opener, last.machine))}
    />
  );
  const isOpen = !list.loading && isBrandingAwaited;
  useLayoutEffect(() => {
    if (isOpen) still.place('card', lastConnection ? Number(last?.machine.clientId) : 0);
  });
  const header = (
    <DeviceListHeader
      summary={
        loadedAt === null
          ? null
          : { online: machines.filter(({ isOnline }) => isOnline).length, count: machines.length }
      }
      ways={{
        scan: qrReader.open,
        contacts: onStation ? undefined : go.onContacts,
        history: onStation ? undefined : go.onHistory,
        support: () => setSheet('support'),
        settings: go.onSettings,
        signOut,
      }}
      width={place.inList ? listWidth : window.width}
      inList={place.inList}
      onHeight={(height) => place.measure('header', height)}
    />
  );

  const page = (
    <View
      onLayout={({ nativeEvent }) => place.measure('free', nativeEvent.layout.height)}
      style={styles.page}
    >
      {!place.inList && header}
      <View
        onLayout={({ nativeEvent }) => still.place('body', nativeEvent.layout.y)}
        style={[
          styles.body,
          sideBySide && styles.sideBySide,
          place.inList && { paddingTop: topInset },
        ]}
      >
        <MachineList
          machines={machines}
          ownId={ownId}
          loadedAt={loadedAt ?? 0}
          wakes={actions.wakes}
          notices={actions.notices}
          hands={{
            connect: (machine) => connectListed(opener, machine),
            wake: actions.wake,
            notify: actions.notify,
            showHistory: onStation ? null : ({ clientId }) => go.onShowInterventions(clientId),
            endStationMode: actions.endStationMode,
            remove: actions.remove,
          }}
          still={still}
          listWidth={listWidth}
          narrow={narrow}
          tight={tight}
          leastHeight={typing ? 0 : place.inList ? 0.6 * place.screenHeight : LEAST_LIST_HEIGHT}
          refreshing={list.refreshing}
          onRefresh={list.pull}
          above={
            <View style={[styles.cards, machines.length === 0 && styles.fill]}>
              {place.inList && header}
              {!sideBySide && hosting}
              {error && <LoadErrorBanner text={t(error)} onRetry={list.retry} />}
              {!sideBySide && lastConnection}
              {/* Of a list that never came, nobody knows whether it is empty. */}
              {machines.length === 0 && loadedAt !== null && <NoMachines />}
            </View>
          }
          below={
            <>
              {isAlone && <NoMachines hasOwn />}
              {!onStation && (
                <PrimaryButton
                  variant="ghost"
                  icon="briefcase-outline"
                  label={t('clientStation.prepareButton')}
                  onPress={() => setSheet('preparation')}
                  style={styles.prepare}
                />
              )}
            </>
          }
        />
        <KeyboardSafeScrollView
          style={[
            styles.panel,
            sideBySide
              ? { width: panelWidth }
              : [styles.below, { borderTopColor: colors.border, backgroundColor: colors.cardBg }],
          ]}
          onContentSizeChange={(_width, height) => {
            // The header stays where it is while one of the panel's fields is open.
            if (!opener.form.get().open) place.measure('panel', height);
          }}
          contentContainerStyle={sideBySide ? styles.besideContent : styles.belowContent}
        >
          {sideBySide && lastConnection}
          <ConnectPanel opener={opener} machines={machines} ownId={ownId} inCard={sideBySide} />
          {sideBySide && hosting}
        </KeyboardSafeScrollView>
      </View>
    </View>
  );

  return (
    <KeyboardSafeView
      onKeyboardOpenChange={setTyping}
      onLayout={({ nativeEvent: { layout } }) => {
        // A banner above or below has come or gone.
        still.place('screen', layout.height);
        place.measure('screen', layout.height);
      }}
      style={[styles.screen, { backgroundColor: colors.bg }]}
    >
      {isOpen ? page : <LoadingPage />}

      <QrScanner
        visible={qrReader.isOpen}
        hint={t('devices.qrScanHint')}
        onRead={qrReader.read}
        onClose={qrReader.close}
      />
      <SupportPanel visible={sheet === 'support'} onClose={() => setSheet(null)} />
      <PrepareClientStationSheet visible={sheet === 'preparation'} onClose={() => setSheet(null)} />
    </KeyboardSafeView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: { flex: 1 },
  body: { flex: 1 },
  sideBySide: { width: '100%', maxWidth: WIDEST, alignSelf: 'center', flexDirection: 'row' },
  cards: { gap: space.sm, paddingBottom: space.sm },
  fill: { flexGrow: 1 },
  prepare: { marginTop: space.sm },
  panel: { flexGrow: 0 },
  below: { flexShrink: 1, borderTopWidth: StyleSheet.hairlineWidth },
  belowContent: { paddingHorizontal: space.lg, paddingVertical: space.md },
  besideContent: { gap: space.md, paddingEnd: space.xl, paddingBottom: space.xl },
});
