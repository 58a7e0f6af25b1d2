// A notice of the app as a whole, above or below the screen that shows.
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/ui/Card';
import { live } from '#/ui/live';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';

type NoticeBannerProps = {
  title: string;
  text?: string;
  /** The actions, one `LinkButton` each. */
  children: ReactNode;
};

export function NoticeBanner({ title, text, children }: NoticeBannerProps) {
  const colors = useColors();
  return (
    <View {...live('status')}>
      <Card style={[styles.banner, { borderColor: colors.warning }]}>
        <Text style={[styles.title, textStartStyle(), { color: colors.text }]}>{title}</Text>
        {text !== undefined && (
          <Text style={[styles.text, textStartStyle(), { color: colors.subtext }]}>{text}</Text>
        )}
        <View style={styles.actions}>{children}</View>
      </Card>
    </View>
  );
}

const styles = StyleSheet.create({
  banner: { margin: space.md, borderWidth: 1, paddingBottom: space.xs },
  title: { fontSize: font.body, fontWeight: '700' },
  text: { marginTop: space.xs, fontSize: font.label, lineHeight: 19 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: space.sm },
});
