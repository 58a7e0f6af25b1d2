// The ways to a machine that need no list: its ID, and if need be a password or a guest code. What
// is typed here draws this panel alone.
import { useState, useSyncExternalStore } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import type { MachineRecord } from '#/api/machines';
import { useTexts } from '#/i18n/i18n';
import { CheckBox } from '#/ui/CheckBox';
import { Icon } from '#/ui/Icon';
import { LinkButton } from '#/ui/LinkButton';
import { textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';
import { toggleField, typeId } from './connectForm';
import { connectManually } from './connectManually';
import { GlyphField } from './GlyphField';
import { GuestCodeField } from './GuestCodeField';
import { MachinePicker } from './MachinePicker';
import { PasswordField } from './PasswordField';
import type { SessionOpener } from './SessionOpener';
import { ToggleChip } from './ToggleChip';

type ConnectPanelProps = {
  opener: SessionOpener;
  machines: readonly MachineRecord[];
  ownId: string | null;
  /** It stands among other things, as a card. */
  inCard: boolean;
};

export function ConnectPanel({ opener, machines, ownId, inCard }: ConnectPanelProps) {
  const t = useTexts();
  const colors = useColors();
  const form = useSyncExternalStore(opener.form.subscribe, opener.form.get);
  const [picking, setPicking] = useState(false);
  const idle = form.busy || form.hostId.trim() === '';

  return (
    <View
      style={[
        styles.panel,
        inCard && [styles.card, { backgroundColor: colors.cardBg, borderColor: colors.border }],
      ]}
    >
      <View style={styles.top}>
        <Text style={[styles.label, textStartStyle(), { color: colors.text }]}>
          {t('devices.manualLabel')}
        </Text>
        {machines.some(({ clientId }) => clientId !== ownId) && (
          <LinkButton
            icon="list-outline"
            label={t('devices.pickFromList')}
            onPress={() => setPicking(true)}
            style={styles.pick}
          />
        )}
      </View>

      <View style={styles.entry}>
        <GlyphField
          glyph="keypad-outline"
          value={form.hostId}
          onChangeText={(text) => opener.change(typeId(opener.form.get(), text))}
          aria-label={t('devices.manualLabel')}
          placeholder="123456789"
          keyboardType="number-pad"
          selectTextOnFocus
          style={styles.field}
        />
        <Pressable
          role="button"
          aria-label={t('devices.connectA11y')}
          aria-busy={form.busy}
          disabled={idle}
          onPress={() => void connectManually(opener)}
          style={({ pressed }) => [
            styles.connect,
            { backgroundColor: pressed ? colors.accentPressed : colors.accent },
            idle && styles.idle,
          ]}
        >
          {form.busy ? (
            <ActivityIndicator size="small" color={colors.onAccent} />
          ) : (
            <Icon name="arrow-forward" size={22} color={colors.onAccent} />
          )}
        </Pressable>
      </View>

      <View style={styles.toggles}>
        <ToggleChip
          icon="shield-checkmark-outline"
          label={t(
            form.open === 'unattended' ? 'devices.unattendedHide' : 'devices.unattendedShow',
          )}
          expanded={form.open === 'unattended'}
          onPress={() => opener.change(toggleField(opener.form.get(), 'unattended'))}
        />
        <ToggleChip
          icon="help-buoy-outline"
          label={t(form.open === 'guest' ? 'devices.quickSupportHide' : 'devices.quickSupportShow')}
          expanded={form.open === 'guest'}
          onPress={() => opener.change(toggleField(opener.form.get(), 'guest'))}
        />
      </View>

      <CheckBox
        label={t('devices.toolsOnlyToggle')}
        hint={t('devices.toolsOnlyHint')}
        checked={form.toolsOnly}
        onChange={(toolsOnly) => opener.change({ toolsOnly })}
      />

      {form.open === 'unattended' && <PasswordField form={form} onChange={opener.change} />}
      {form.open === 'guest' && <GuestCodeField form={form} onChange={opener.change} />}

      {picking && (
        <MachinePicker
          machines={machines}
          ownId={ownId}
          selected={form.hostId}
          onSelect={(hostId) => opener.change({ hostId, isTyped: false })}
          onClose={() => setPicking(false)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: space.sm },
  card: { padding: space.lg, borderRadius: radius.lg, borderWidth: StyleSheet.hairlineWidth },
  top: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
  label: { flexShrink: 1, fontSize: font.label, fontWeight: '600' },
  pick: { maxWidth: '100%', marginHorizontal: -space.sm },
  entry: { flexDirection: 'row', gap: space.sm },
  field: { flex: 1 },
  connect: {
    width: 56,
    minHeight: 50,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
  idle: { opacity: 0.5 },
  toggles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
});
