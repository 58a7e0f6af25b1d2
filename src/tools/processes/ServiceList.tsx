// The services, each with how it stands, how it starts, and what may be done to it.
import { ActivityIndicator, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { described } from '#/ui/described';
import { Icon } from '#/ui/Icon';
import { radius, space, useColors } from '#/ui/theme';
import type { ServiceAction, ServiceEntry } from '#/webrtc/channels/processesAndServices';
import { Label } from '../shared/Label';
import { ListRow } from '../shared/ListRow';
import { SmallButton } from '../shared/SmallButton';
import { HostList, type ListProps } from './HostList';
import type { Listed } from './ProcessManager';
import {
  filterServices,
  isServiceActionLocked,
  type PendingChange,
  type StartupContext,
  showsStartupLock,
  startupChoices,
} from './processRules';
import { ACTION_LABEL, startTypeLabel } from './serviceTexts';

type RowProps = Omit<ListProps, 'filter'> &
  StartupContext & {
    onPickStartup: (service: ServiceEntry) => void;
    /** A press on what the host protects; `reason` says why nothing happens. */
    onLocked: (reason: string) => void;
  };

type ServiceListProps = RowProps & {
  filter: string;
  services: Listed<ServiceEntry>;
  pending: Record<string, PendingChange>;
};

const ACTION_TONE = { start: 'success', stop: 'error', restart: 'accent' } as const;

function standingOf({ status }: ServiceEntry) {
  if (status === 'Running') {
    return {
      label: 'procMgr.statusRunning',
      tone: 'success',
      actions: ['stop', 'restart'],
    } as const;
  }
  return status === 'Stopped'
    ? ({ label: 'procMgr.statusStopped', tone: 'plain', actions: ['start'] } as const)
    : ({ label: 'procMgr.statusPaused', tone: 'warning', actions: [] } as const);
}

export function ServiceList({ services, filter, pending, ...row }: ServiceListProps) {
  const height = Math.ceil(56 * Math.max(1, useWindowDimensions().fontScale)) + 52;
  return (
    <HostList
      known={services}
      shown={filterServices(services.list, filter)}
      rowHeight={height}
      draw={(service) => (
        <ServiceRow
          key={service.name}
          {...row}
          service={service}
          height={height}
          isChanging={Object.hasOwn(pending, service.name)}
        />
      )}
    />
  );
}

type ServiceRowProps = RowProps & { service: ServiceEntry; height: number; isChanging: boolean };

function ServiceRow(props: ServiceRowProps) {
  const { service, height, viewOnly, disabled, onAsk, onLocked } = props;
  const t = useTexts();
  const { label, tone, actions } = standingOf(service);

  const button = (action: ServiceAction) => {
    const text = t(ACTION_LABEL[action]);
    if (isServiceActionLocked(service, action)) {
      const reason = t(action === 'stop' ? 'procMgr.stopLocked' : 'procMgr.restartLocked');
      return (
        <SmallButton
          key={action}
          locked
          label={text}
          spoken={reason}
          about={service.name}
          icon="lock-closed-outline"
          onPress={() => onLocked(reason)}
        />
      );
    }
    return (
      <SmallButton
        key={action}
        label={text}
        about={service.name}
        tone={ACTION_TONE[action]}
        disabled={disabled}
        onPress={() => onAsk({ kind: 'service', service, action })}
      />
    );
  };

  return (
    <ListRow
      name={service.name}
      height={height}
      end={!viewOnly && <View style={styles.buttons}>{actions.map(button)}</View>}
    >
      <Label kind="name" numberOfLines={1}>
        {service.name}
      </Label>
      <Label kind="detail" numberOfLines={1}>
        {service.displayName}
      </Label>
      <Label kind="detail" tone={tone} numberOfLines={1}>
        {t(label)}
      </Label>
      <View style={styles.line}>
        <Startup {...props} />
      </View>
    </ListRow>
  );
}

function Startup({ service, isChanging, disabled, onPickStartup, ...context }: ServiceRowProps) {
  const t = useTexts();
  const colors = useColors();
  const startType = startTypeLabel(service.startType, t);
  const canChoose = !isChanging && startupChoices(service, context).length > 0;
  const text = (
    <Label
      kind="detail"
      tone={canChoose ? 'accent' : 'plain'}
      numberOfLines={1}
      style={styles.giving}
    >
      {isChanging ? t('procMgr.startupChanging') : startType}
    </Label>
  );
  if (isChanging) {
    return (
      <>
        <ActivityIndicator size={14} color={colors.subtext} />
        {text}
      </>
    );
  }
  if (canChoose) {
    return (
      <Pressable
        role="button"
        aria-label={`${t('procMgr.colStartType')}, ${startType}`}
        {...described(service.name)}
        disabled={disabled}
        hitSlop={8}
        onPress={() => onPickStartup(service)}
        style={({ pressed }) => [
          styles.line,
          styles.chip,
          { backgroundColor: colors.accentSoft },
          (pressed || disabled) && { opacity: 0.5 },
        ]}
      >
        {text}
        <Icon name="chevron-down" size={14} color={colors.accent} />
      </Pressable>
    );
  }
  if (!showsStartupLock(service, context)) return text;
  return (
    <View accessible role="note" aria-label={t('procMgr.startupLocked')} style={styles.line}>
      <Icon name="lock-closed-outline" size={13} color={colors.subtext} />
      {text}
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { minWidth: 92, gap: space.xs + 2 },
  line: { flexDirection: 'row', flexShrink: 1, alignItems: 'center', gap: space.xs, minHeight: 28 },
  giving: { flexShrink: 1 },
  chip: { paddingHorizontal: space.sm, borderRadius: radius.sm },
});
