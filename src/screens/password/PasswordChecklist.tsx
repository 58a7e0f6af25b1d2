// Shows under a new password which rules it meets already.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import { passwordChecks } from './passwordPolicy';

const RULES = ['length', 'upper', 'lower', 'digit', 'special'] as const;

export function PasswordChecklist({ password }: { password: string }) {
  const t = useTexts();
  const colors = useColors();
  const checks = passwordChecks(password);
  return (
    <View role="list" aria-live="polite" style={styles.list}>
      {RULES.map((rule) => {
        const met = checks[rule];
        const color = met ? colors.success : colors.subtext;
        const label = t(`passwordPolicy.${rule}`);
        return (
          // Screen readers skip the glyph and the colour, but say a tick or a cross.
          <View
            key={rule}
            accessible
            // Android has no live region of the list itself, and would read out all of it at each change.
            aria-live="polite"
            role="listitem"
            aria-label={`${met ? '✓' : '✗'} ${label}`}
            style={styles.rule}
          >
            <Icon
              name={met ? 'checkmark-circle' : 'close-circle-outline'}
              size={16}
              color={color}
            />
            <Text style={[styles.label, textStartStyle(), { color }]}>{label}</Text>
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: space.xs, paddingStart: space.xs },
  rule: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  label: { flex: 1, fontSize: font.label, lineHeight: 18 },
});
