// What is asked before a process or a service is changed: which startup type, and whether really.
import { Pressable, ScrollView, StyleSheet } from 'react-native';
import { type Translate, useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { chosen } from '#/ui/chosen';
import { Icon } from '#/ui/Icon';
import { leftToRight } from '#/ui/rtl';
import { radius, space, useColors } from '#/ui/theme';
import {
  SERVICE_STARTUP_MODES,
  type ServiceEntry,
  type ServiceStartupMode,
} from '#/webrtc/channels/processesAndServices';
import { ConfirmCard } from '../shared/ConfirmCard';
import { Label } from '../shared/Label';
import type { Change } from './ProcessManager';
import { startTypeFromStartupMode, startupModeFromStartType } from './processRules';
import { ACTION_LABEL, serviceTitle, startTypeLabel } from './serviceTexts';

const modeLabel = (mode: ServiceStartupMode, t: Translate) =>
  startTypeLabel(startTypeFromStartupMode(mode), t);

function questionOf(change: Change, t: Translate) {
  switch (change.kind) {
    case 'kill': {
      const { name, pid } = change.process;
      const title = t('procMgr.killConfirm', { name: leftToRight(name), pid });
      return { title, hint: t('procMgr.killConfirmHint'), isGrave: true };
    }
    case 'service': {
      const action = t(ACTION_LABEL[change.action]);
      return { title: t('procMgr.svcConfirm', { action, name: serviceTitle(change.service) }) };
    }
    case 'startup': {
      const startup = modeLabel(change.mode, t);
      const title = t('procMgr.startupConfirm', { name: serviceTitle(change.service), startup });
      return { title, hint: t('procMgr.startupConfirmHint'), isGrave: change.mode === 'disabled' };
    }
  }
}

type ChangeCardProps = { change: Change; onCancel: () => void; onAction: () => void };

export function ChangeCard({ change, ...answers }: ChangeCardProps) {
  const t = useTexts();
  const { title, hint, isGrave } = questionOf(change, t);
  return (
    <ConfirmCard
      {...answers}
      title={title}
      tone={isGrave ? 'error' : 'accent'}
      cancel={t('procMgr.cancel')}
      action={t('procMgr.confirm')}
    >
      {hint && <Label tone="plain">{hint}</Label>}
    </ConfirmCard>
  );
}

type StartupPickerProps = {
  service: ServiceEntry;
  onAsk: (change: Change) => void;
  onClose: () => void;
};

export function StartupPicker({ service, onAsk, onClose }: StartupPickerProps) {
  const t = useTexts();
  const colors = useColors();
  const current = startupModeFromStartType(service.startType);
  return (
    <BottomSheet
      visible
      title={t('procMgr.colStartType')}
      subtitle={serviceTitle(service)}
      closeLabel={t('procMgr.cancel')}
      onClose={onClose}
    >
      <ScrollView contentContainerStyle={styles.modes}>
        {SERVICE_STARTUP_MODES.map((mode) => (
          <Pressable
            key={mode}
            role="button"
            aria-label={modeLabel(mode, t)}
            {...chosen(mode === current)}
            onPress={() => {
              onClose();
              if (mode !== current) onAsk({ kind: 'startup', service, mode });
            }}
            style={({ pressed }) => [
              styles.mode,
              mode === current && { backgroundColor: colors.accentSoft },
              pressed && styles.pressed,
            ]}
          >
            <Label tone={mode === 'disabled' ? 'error' : undefined} style={styles.label}>
              {modeLabel(mode, t)}
            </Label>
            {mode === current && <Icon name="checkmark" size={20} color={colors.accent} />}
          </Pressable>
        ))}
      </ScrollView>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  modes: { padding: space.sm },
  mode: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: space.md,
    borderRadius: radius.md,
  },
  label: { flex: 1 },
  pressed: { opacity: 0.6 },
});
