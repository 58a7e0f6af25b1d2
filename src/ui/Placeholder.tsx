// What fills a sheet or a screen that has nothing to show: not yet, or not at all.
import type { ReactNode } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon, type IconName } from './Icon';
import { live } from './live';
import { font, space, useColors } from './theme';

type PlaceholderProps = {
  text?: string;
  /** A second, smaller line. */
  hint?: string;
  icon?: IconName;
  busy?: boolean;
  /** The text tells of a failure. */
  failed?: boolean;
  /** A button below the text. */
  children?: ReactNode;
};

export function Placeholder({ text, hint, icon, busy, failed, children }: PlaceholderProps) {
  const t = useTexts();
  const colors = useColors();
  const color = failed ? colors.error : colors.subtext;
  const glyph = failed ? 'alert-circle-outline' : icon;
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.middle}>
      {busy && (
        <ActivityIndicator size="large" color={colors.accent} aria-label={t('common.loading')} />
      )}
      {glyph && <Icon name={glyph} size={40} color={color} />}
      {text ? (
        <Text {...live(failed ? 'alert' : 'status')} style={[styles.text, { color }]}>
          {text}
        </Text>
      ) : null}
      {hint ? <Text style={[styles.text, styles.hint, { color }]}>{hint}</Text> : null}
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  middle: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.md,
    padding: space.xl,
  },
  text: { maxWidth: 420, fontSize: font.body, lineHeight: 22, textAlign: 'center' },
  hint: { fontSize: font.label, lineHeight: 18 },
});
