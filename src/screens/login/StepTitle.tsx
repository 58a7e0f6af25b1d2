// What a step of the screen is about.
import { StyleSheet, Text, View } from 'react-native';
import { useLanguage } from '#/i18n/i18n';
import { Icon, type IconName } from '#/ui/Icon';
import { titleTrackingStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';

type StepTitleProps = { title: string; text?: string; icon?: IconName };

export function StepTitle({ title, text, icon }: StepTitleProps) {
  const colors = useColors();
  const tracking = titleTrackingStyle(useLanguage());
  return (
    <View style={styles.step}>
      {icon && <Icon name={icon} size={32} color={colors.accent} />}
      <Text role="heading" aria-level={2} style={[styles.title, tracking, { color: colors.text }]}>
        {title}
      </Text>
      {text && <Text style={[styles.text, { color: colors.subtext }]}>{text}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  step: { alignItems: 'center', gap: space.xs + 2 },
  title: { fontSize: font.h2, lineHeight: 27, fontWeight: '700', textAlign: 'center' },
  text: { fontSize: font.body, lineHeight: 22, textAlign: 'center' },
});
