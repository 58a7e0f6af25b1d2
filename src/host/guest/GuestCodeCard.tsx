// The ID and the code that the guest reads out, grouped for the ear, and how long they hold.
import { StyleSheet, Text, View } from 'react-native';
import type { GuestSession } from '#/api/guests';
import { useTexts } from '#/i18n/i18n';
import { Card } from '#/ui/Card';
import { IconButton } from '#/ui/IconButton';
import { named } from '#/ui/named';
import { leftToRight, textStartStyle } from '#/ui/rtl';
import { SectionLabel } from '#/ui/SectionLabel';
import { space, useColors } from '#/ui/theme';
import { useCopy } from '#/ui/useCopy';
import { Words } from '../parts/Words';

const COPIED_SHOWS_MS = 2000;

type GuestCodeCardProps = { session: GuestSession; secondsLeft: number };

export function GuestCodeCard({ session: { clientId, code }, secondsLeft }: GuestCodeCardProps) {
  const t = useTexts();
  const colors = useColors();
  const hours = Math.floor(secondsLeft / 3600);
  const minutes = Math.floor((secondsLeft % 3600) / 60);
  return (
    <Card style={styles.card}>
      <Value
        label={t('guest.idLabel')}
        value={clientId}
        shown={clientId.replace(/(\d{3})(\d{3})(\d{3})/g, '$1 $2 $3')}
        color={colors.text}
      />
      <Value
        label={t('guest.codeLabel')}
        value={code}
        shown={code.length === 6 ? `${code.slice(0, 3)}-${code.slice(3)}` : code}
        color={colors.accent}
      />
      <Words>{t('guest.shareHint')}</Words>
      <Words kind="note">{t('guest.expiresIn', { hours, minutes })}</Words>
    </Card>
  );
}

type ValueProps = { label: string; value: string; shown: string; color: string };

function Value({ label, value, shown, color }: ValueProps) {
  const t = useTexts();
  const colors = useColors();
  const { copied, copy } = useCopy<true>(true, COPIED_SHOWS_MS);
  return (
    <View role="group" {...named(label)}>
      <SectionLabel style={styles.label}>{label}</SectionLabel>
      <View style={styles.line}>
        <Text
          aria-label={[...value].join(' ')}
          adjustsFontSizeToFit
          numberOfLines={1}
          style={[styles.value, textStartStyle(), { color }]}
        >
          {leftToRight(shown)}
        </Text>
        <IconButton
          tinted
          name={copied ? 'checkmark' : 'copy-outline'}
          color={copied ? colors.onlineGreen : colors.accent}
          accessibilityLabel={t('guest.copyCode')}
          onPress={() => void copy(value, true)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.md },
  label: { marginBottom: 0, marginStart: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  value: {
    flex: 1,
    fontSize: 32,
    lineHeight: 44,
    fontWeight: '700',
    letterSpacing: 1,
    fontVariant: ['tabular-nums'],
  },
});
