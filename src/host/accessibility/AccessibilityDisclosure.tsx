// Says what the accessibility service does, before the user is sent to switch it on.
import { useRef } from 'react';
import { StyleSheet, View, type ViewInstance } from 'react-native';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { DialogCard } from '#/ui/dialogs/DialogCard';
import { Icon } from '#/ui/Icon';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { radius, space, useColors } from '#/ui/theme';
import { ReadingText, useCardShape } from '../parts/readingCard';
import { Words } from '../parts/Words';
import { accessibilityServiceLabel } from './androidServiceLabels';

const POINTS = ['bulletUse', 'bulletReadScope', 'bulletInactive', 'bulletRevoke'] as const;

type DisclosureProps = { visible: boolean; onAccept: () => void; onDecline: () => void };

export function AccessibilityDisclosure({ visible, onAccept, onDecline }: DisclosureProps) {
  const t = useTexts();
  const colors = useColors();
  const { isWide, shape } = useCardShape();
  const decline = useRef<ViewInstance>(null);
  const title = t('host.control.disclosure.title');
  return (
    <DialogCard
      visible={visible}
      label={title}
      onDismiss={onDecline}
      safeButton={decline}
      style={shape}
    >
      <View style={styles.head}>
        <View style={[styles.badge, { backgroundColor: colors.accentSoft }]}>
          <Icon name="hand-left" size={20} color={colors.accent} />
        </View>
        <View style={styles.fill}>
          <Words kind="heading">{title}</Words>
        </View>
      </View>
      <Explanation />
      <View style={[styles.actions, isWide && styles.sideBySide]}>
        <PrimaryButton
          label={t('host.control.disclosure.accept')}
          onPress={onAccept}
          style={isWide && styles.fill}
        />
        <PrimaryButton
          ref={decline}
          variant="ghost"
          label={t('host.control.disclosure.decline')}
          onPress={onDecline}
          style={isWide && styles.fill}
        />
      </View>
    </DialogCard>
  );
}

function Explanation() {
  const t = useTexts();
  const colors = useColors();
  const context = DEVICE_CTX;
  return (
    <ReadingText>
      <Words kind="body" color={colors.text}>
        {t('host.control.disclosure.intro', { context })}
      </Words>
      {POINTS.map((point) => (
        <View key={point} style={styles.point}>
          <View style={[styles.dot, { backgroundColor: colors.accent }]} />
          <View style={styles.fill}>
            <Words>{t(`host.control.disclosure.${point}`, { context })}</Words>
          </View>
        </View>
      ))}
      <Words kind="title">
        {t('host.control.disclosure.closing', { service: accessibilityServiceLabel() })}
      </Words>
    </ReadingText>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  badge: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
  },
  fill: { flex: 1 },
  point: { flexDirection: 'row', gap: space.sm + 2 },
  dot: { width: 6, height: 6, marginTop: 7, borderRadius: radius.pill },
  actions: { gap: space.sm },
  // As in every question, the action stands on top or at the end.
  sideBySide: { flexDirection: 'row-reverse' },
});
