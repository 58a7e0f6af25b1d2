// What the account's forms have in common.
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Card } from '#/ui/Card';
import { ErrorLine } from '#/ui/ErrorLine';
import { Icon } from '#/ui/Icon';
import { live } from '#/ui/live';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import type { Outcome } from './useRequest';

/** For a field that takes what is typed as it is. */
export const VERBATIM = { autoCapitalize: 'none', autoCorrect: false, spellCheck: false } as const;
export const MASKED = { ...VERBATIM, secureTextEntry: true, placeholder: '••••••••' } as const;

/** For the buttons in a `ButtonRow`. */
export const IN_ROW = { flexGrow: 1 } as const;

export function FormCard({ title, children }: { title?: string; children: ReactNode }) {
  const { text } = useColors();
  return (
    <Card style={styles.card}>
      {title ? (
        <Text role="heading" style={[styles.title, textStartStyle(), { color: text }]}>
          {title}
        </Text>
      ) : null}
      {children}
    </Card>
  );
}

export function Paragraph({ color, children }: { color?: string; children: ReactNode }) {
  const { subtext } = useColors();
  return (
    <Text style={[styles.paragraph, textStartStyle(), { color: color ?? subtext }]}>
      {children}
    </Text>
  );
}

/** Side by side where their labels fit, else one under the other. */
export function ButtonRow({ children }: { children: ReactNode }) {
  return <View style={styles.buttons}>{children}</View>;
}

export function OutcomeLine({ outcome }: { outcome: Outcome | null }) {
  const t = useTexts();
  const { success } = useColors();
  if (!outcome) return null;
  if ('error' in outcome) return <ErrorLine text={t(outcome.error, outcome.values)} />;
  return (
    <View {...live('status')} style={styles.notice}>
      <Icon name="checkmark-circle" size={18} color={success} />
      <Text style={[styles.noticeText, textStartStyle(), { color: success }]}>
        {t(outcome.notice, outcome.values)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.md },
  title: { fontSize: font.body, fontWeight: '700' },
  paragraph: { fontSize: font.label, lineHeight: 19 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  notice: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingVertical: space.xs },
  noticeText: { flex: 1, fontSize: font.label, lineHeight: 18 },
});
