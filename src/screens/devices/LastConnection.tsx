// One press back to the machine that was controlled last.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { font, space, useColors } from '#/ui/theme';
import { ActionCard } from './ActionCard';
import type { PressHandlers } from './Stillness';

type LastConnectionProps = { name: string } & PressHandlers;

export function LastConnection({ name, ...press }: LastConnectionProps) {
  const t = useTexts();
  const colors = useColors();
  return (
    <ActionCard
      icon="flash"
      title={t('devices.lastConnection')}
      text={name}
      label={t('devices.reconnectToA11y', { name })}
      {...press}
      strong="text"
      look={{
        background: colors.lastMachineBg,
        border: colors.accent,
        tile: colors.accent,
        glyph: colors.onAccent,
      }}
      end={
        <View style={styles.end}>
          <Text style={[styles.reconnect, { color: colors.accent }]}>{t('devices.reconnect')}</Text>
          <Icon name="arrow-forward" size={16} color={colors.accent} />
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  end: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  reconnect: { fontSize: font.label, fontWeight: '700' },
});
