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
import { DockPanel, WIDEST } from './DockPanel';

/** What a letter of a label takes of a line. */
const LETTER = 7.6;
/** With the gaps, so many keys fill a line. */
const BASIS = { 4: '22%', 3: '30%', 2: '45%' } as const;

export function SystemPanel() {
  const t = useTexts();
  const { panels } = useSession();
  const deliver = useDeliver();
  const { heldModifiers, toggleModifier } = useSessionKeyboard();
  const window = useWindowDimensions();
  const inLine = keysInLine(
    SYSTEM_SHORTCUTS.map(({ label }) => t(label)),
    window,
  );
  return (
    <DockPanel name="system" label={t('session.toolSystem')}>
      <Text style={[styles.heading, textStartStyle()]}>{t('session.sysShortcuts')}</Text>
      <View style={styles.keys}>
        {SYSTEM_SHORTCUTS.map(({ label, inputs, closesPanel }) => (
          <Key
            key={label}
            label={t(label)}
            inLine={inLine}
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
            inLine={4}
            held={heldModifiers.includes(name)}
            onPress={() => toggleModifier(name)}
          />
        ))}
      </View>
    </DockPanel>
  );
}

/** As many as have room for the longest word. It may break after a hyphen, and a combination after each
 * of its keys. */
export function keysInLine(
  labels: readonly string[],
  { width, fontScale }: { width: number; fontScale: number },
): KeysInLine {
  const longest = Math.max(
    ...labels.flatMap((label) => label.split(/[\s+-]/)).map(({ length }) => length),
  );
  const fitting =
    (Math.min(width, WIDEST) - 3 * space.sm) / (longest * LETTER * fontScale + 2 * space.sm);
  return fitting >= 4 ? 4 : fitting >= 3 ? 3 : 2;
}

type KeysInLine = keyof typeof BASIS;
type KeyProps = { label: string; inLine: KeysInLine; held?: boolean; onPress: () => void };

function Key({ label, inLine, held, onPress }: KeyProps) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      {...(held !== undefined && chosen(held))}
      onPress={onPress}
      style={({ pressed }) => [
        styles.key,
        { flexBasis: BASIS[inLine] },
        (pressed || held) && styles.held,
      ]}
    >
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
