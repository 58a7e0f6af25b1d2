// The processes and services of the remote computer: to look at, and to end, start or stop.
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { reportServiceStartupChanged } from '#/api/auditLog';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { Notice } from '#/ui/Notice';
import { Segmented } from '#/ui/Segmented';
import { TextField } from '#/ui/TextField';
import { space } from '#/ui/theme';
import type { ServiceStartupChange } from '#/webrtc/channels/ProcMgrViewerChannel';
import type { ProcessEntry, ServiceEntry } from '#/webrtc/channels/processesAndServices';
import { type ToolProps, ToolSheet } from '../shared/ToolSheet';
import { ChangeCard, StartupPicker } from './ChangeCard';
import { ProcessList, type Sort } from './ProcessList';
import { type Change, ProcessManager, type ProcMgrAction, type Tab } from './ProcessManager';
import { ServiceList } from './ServiceList';

type ProcMgrPanelProps = ToolProps & {
  onAction: (action: ProcMgrAction) => void;
  viewOnly: boolean;
  hostIsAndroid: boolean;
  machineClientId: string;
};

const isAmong = (list: readonly ProcessEntry[], { pid, name }: ProcessEntry) =>
  list.some((one) => one.pid === pid && one.name === name);

export function ProcMgrPanel({
  client,
  onAction,
  hostIsAndroid,
  machineClientId,
  ...sheet
}: ProcMgrPanelProps) {
  const { visible, isConnected, viewOnly } = sheet;
  const t = useTexts();
  const [manager] = useState(() => new ProcessManager());
  const known = useSyncExternalStore(manager.known.subscribe, manager.known.get);
  const [tab, setTab] = useState<Tab>('procs');
  const [filter, setFilter] = useState('');
  const [sort, setSort] = useState<Sort>({ by: 'mem', ascending: false });
  const [asked, setAsked] = useState<Change | null>(null);
  const [picking, setPicking] = useState<ServiceEntry | null>(null);

  const record = useEffectEvent((action: ProcMgrAction, startup?: ServiceStartupChange) => {
    onAction(action);
    if (!startup) return;
    void reportServiceStartupChanged({ serviceName: action.target, ...startup, machineClientId });
  });
  useEffect(() => {
    if (client) return manager.attach(client, (action, startup) => record(action, startup));
  }, [manager, client]);

  const isLive = visible && isConnected && client !== null;
  useEffect(() => (isLive ? manager.watch(tab) : undefined), [manager, isLive, tab]);
  useEffect(() => (visible ? manager.open() : undefined), [manager, visible]);
  // The answer to what was asked before won't come then.
  useEffect(
    () => (client && isConnected ? () => manager.forgetPending() : undefined),
    [manager, client, isConnected],
  );

  // A card holds for what was seen a moment ago: later, its PID may be another program's.
  const hasEnded = asked?.kind === 'kill' && !isAmong(known.procs.list, asked.process);
  if ((asked || picking) && (!isLive || viewOnly || hasEnded)) {
    setAsked(null);
    setPicking(null);
  }

  const ask = (change: Change) => {
    Keyboard.dismiss();
    setAsked(change);
  };
  const pick = (service: ServiceEntry) => {
    Keyboard.dismiss();
    setPicking(service);
  };
  const lists = { filter, viewOnly, disabled: !isConnected, onAsk: ask };

  return (
    <ToolSheet
      {...sheet}
      title="procMgr.title"
      icon="hardware-chip-outline"
      actions={
        <IconButton
          name="refresh-outline"
          accessibilityLabel={t('procMgr.refresh')}
          disabled={!isConnected}
          onPress={() => manager.refresh(tab)}
        />
      }
    >
      <View style={styles.controls}>
        <View style={styles.control}>
          <Segmented
            options={[
              { value: 'procs', label: t('procMgr.tabProcs') },
              { value: 'svcs', label: t('procMgr.tabSvcs') },
            ]}
            value={tab}
            onChange={setTab}
          />
        </View>
        <TextField
          value={filter}
          onChangeText={setFilter}
          placeholder={t('procMgr.filter')}
          autoCapitalize="none"
          autoCorrect={false}
          disableFullscreenUI
          style={styles.control}
        />
      </View>
      {known.banner !== null && <Notice tone="error" text={known.banner} />}
      {tab === 'procs' ? (
        <ProcessList {...lists} processes={known.procs} sort={sort} onSort={setSort} />
      ) : (
        <ServiceList
          {...lists}
          services={known.svcs}
          pending={known.pending}
          startupEditable={known.startupEditable}
          hostIsAndroid={hostIsAndroid}
          onPickStartup={pick}
          onLocked={(reason) => manager.showBanner(reason)}
        />
      )}
      {picking && <StartupPicker service={picking} onAsk={ask} onClose={() => setPicking(null)} />}
      {asked && (
        <ChangeCard
          change={asked}
          onCancel={() => setAsked(null)}
          onAction={() => {
            setAsked(null);
            manager.carryOut(asked);
          }}
        />
      )}
    </ToolSheet>
  );
}

const styles = StyleSheet.create({
  controls: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingTop: space.md,
    paddingBottom: space.sm,
  },
  control: { flexGrow: 1, flexBasis: 260 },
});
