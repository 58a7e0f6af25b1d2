// A notice of the app as a whole, above or below the screen that shows.
import type { ReactNode } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Card } from '#/ui/Card';
import { live } from '#/ui/live';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';

/** In a lower window two of them would leave the screen too little. */
const LOW_WINDOW = 480;

type NoticeBannerProps = {
  title: string;
  /**
   * Left out when undefined. An empty string still draws its line, with the margin above it.
   */
  text?: string;
  /** The actions, one `LinkButton` each. */
  children: ReactNode;
};

/**
 * The height that a notice takes is lost to the screen it stands beside, so in a low window the
 * actions move from below the texts to their side.
 */
export function NoticeBanner({ title, text, children }: NoticeBannerProps) {
  const colors = useColors();
  const { width, height } = useWindowDimensions();
  // Both conditions are needed: a window of 800 by 400 is low, while one of 400 by 470 is not,
  // since it lacks the width for two columns. The hook draws the banner again when the window
  // changes, as on a turn of the phone.
  const isLow = height < LOW_WINDOW && width > height;
  return (
    <View {...live('status')}>
      <Card style={[styles.banner, { borderColor: colors.warning }, isLow && styles.low]}>
        <View style={isLow && styles.texts}>
          <Text style={[styles.title, textStartStyle(), { color: colors.text }]}>{title}</Text>
          {text !== undefined && (
            <Text style={[styles.text, textStartStyle(), { color: colors.subtext }]}>{text}</Text>
          )}
        </View>
        <View style={[styles.actions, isLow && styles.beside]}>{children}</View>
      </Card>
    </View>
  );
}

/**
 * In the low form the texts take what room is left and the actions at most half the width; actions
 * that don't fit in one row wrap.
 */
const styles = StyleSheet.create({
  banner: { margin: space.md, borderWidth: 1, paddingBottom: space.xs },
  low: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    marginVertical: space.xs,
    paddingVertical: space.sm,
  },
  texts: { flex: 1 },
  beside: { maxWidth: '50%' },
  title: { fontSize: font.body, fontWeight: '700' },
  text: { marginTop: space.xs, fontSize: font.label, lineHeight: 19 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: space.sm },
});
