// Key combinations that a phone keyboard cannot type, and the modifier keys that stay down by themselves.
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { chosen } from '#/ui/chosen';
import { textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { useDeliver } from '../input/useDeliver';
import { useSessionKeyboard } from '../keyboard/KeyboardContext';
import { MODIFIER_VK } from '../keys/modifiers';
import { SYSTEM_SHORTCUTS } from '../keys/systemShortcuts';
import { DockPanel } from './DockPanel';

export function SystemPanel() {
  const t = useTexts();
  const { panels } = useSession();
  const deliver = useDeliver();
  const { heldModifiers, toggleModifier } = useSessionKeyboard();
  return (
    <DockPanel name="system" label={t('session.toolSystem')}>
      <Text style={[styles.heading, textStartStyle()]}>{t('session.sysShortcuts')}</Text>
      <View style={styles.keys}>
        {SYSTEM_SHORTCUTS.map(({ label, inputs, closesPanel }) => (
          <Key
            key={label}
            label={t(label)}
            onPress={() => {
              if (deliver(inputs) && closesPanel) panels.toggle('system', false);
            }}
          />
        ))}
      </View>
      <Text style={[styles.heading, textStartStyle()]}>{t('session.sysModifiers')}</Text>
      <View style={styles.keys}>
        {MODIFIER_VK.map(({ name, label }) => (
          <Key
            key={name}
            label={label}
            held={heldModifiers.includes(name)}
            onPress={() => toggleModifier(name)}
          />
        ))}
      </View>
    </DockPanel>
  );
}

type KeyProps = { label: string; held?: boolean; onPress: () => void };

function Key({ label, held, onPress }: KeyProps) {
  const { fontScale } = useWindowDimensions();
  return (
    <Pressable
      role="button"
      aria-label={label}
      {...(held !== undefined && chosen(held))}
      onPress={onPress}
      style={({ pressed }) => [
        styles.key,
        // Four in a line, or two where large letters need the room.
        { flexBasis: fontScale < 1.5 ? '22%' : '45%' },
        (pressed || held) && styles.held,
      ]}
    >
      {/* A combination may go on in a second line after each of its keys. */}
      <Text style={styles.keyLabel}>{label.replaceAll('+', '+\u200b')}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  heading: {
    paddingHorizontal: space.xs,
    color: sessionColors.faint,
    fontSize: font.caption,
    fontWeight: '600',
  },
  keys: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  key: {
    flexGrow: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.xs,
    borderRadius: sessionRadius.button,
    backgroundColor: sessionColors.raised,
  },
  held: { backgroundColor: sessionColors.accent },
  keyLabel: {
    color: sessionColors.text,
    fontSize: font.caption,
    fontWeight: '600',
    textAlign: 'center',
  },
});
