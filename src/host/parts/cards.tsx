// The cards of the host's screens: one that says how something stands, and one that warns.
import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Card } from '#/ui/Card';
import { Icon, type IconName } from '#/ui/Icon';
import { live } from '#/ui/live';
import { type ColorPalette, radius, space, useColors } from '#/ui/theme';
import { Words } from './Words';

export type Tone = 'live' | 'active' | 'danger' | 'idle';

/**
 * Builds the pairs for all four tones and picks one, so a new tone needs its entry here. `live`
 * and `active` share a ground and differ only in the glyph.
 */
function tint(colors: ColorPalette, tone: Tone): { ground: string; glyph: string } {
  return {
    live: { ground: colors.accentSoft, glyph: colors.onlineGreen },
    active: { ground: colors.accentSoft, glyph: colors.accent },
    danger: { ground: colors.errorSoft, glyph: colors.error },
    idle: { ground: colors.inputBg, glyph: colors.subtext },
  }[tone];
}

type StateCardProps = {
  icon: IconName;
  tone: Tone;
  /** Shows a spinner in place of the icon. */
  busy?: boolean;
  title: string;
  subtitle?: string | undefined;
  /** What the screen is about: larger, and read out when it changes. */
  main?: boolean;
  /** A smaller one that is read out too. */
  spoken?: boolean;
  /**
   * Stands below the row and outside its live region, so a change in here is not read out with the
   * title and subtitle.
   */
  children?: ReactNode;
};

/**
 * `main` sets the tile, icon and title size and makes the texts a live region; `spoken` does only
 * the last. While `busy`, the spinner takes the tone's glyph colour.
 */
export function StateCard(props: StateCardProps) {
  const { icon, tone, busy, title, subtitle, main, spoken, children } = props;
  const colors = useColors();
  const { ground, glyph } = tint(colors, tone);
  // The green border hangs on the icon's exact name, not on the tone: a main card with another
  // icon, such as 'eye-off-outline', gets none.
  const isWatched = main && icon === 'eye';
  return (
    <Card style={[styles.card, isWatched && { borderWidth: 1, borderColor: colors.onlineGreen }]}>
      <View style={styles.row}>
        <View style={[styles.tile, main && styles.mainTile, { backgroundColor: ground }]}>
          {busy ? (
            <ActivityIndicator color={glyph} />
          ) : (
            <Icon name={icon} size={main ? 26 : 20} color={glyph} />
          )}
        </View>
        <View style={styles.texts} {...((main || spoken) && live('status'))}>
          <Words kind={main ? 'heading' : 'title'}>{title}</Words>
          {subtitle ? <Words>{subtitle}</Words> : null}
        </View>
      </View>
      {children}
    </Card>
  );
}

type NoticeCardProps = {
  /**
   * 'warning' and 'error' are also names of colours in the palette, so a new level needs a colour
   * of the same name or a case of its own, as 'info' has.
   */
  level: 'info' | 'warning' | 'error';
  icon?: IconName;
  title?: string;
  text: string;
  children?: ReactNode;
};

/**
 * An error's text takes the level's colour, with or without a title. Otherwise the text is subdued
 * under a title and in the main text colour when it stands alone. Info is announced as a status,
 * the other levels as an alert.
 */
export function NoticeCard({ level, icon, title, text, children }: NoticeCardProps) {
  const colors = useColors();
  const isInfo = level === 'info';
  const color = isInfo ? colors.accent : colors[level];
  return (
    <Card style={[styles.card, !isInfo && { borderWidth: 1, borderColor: color }]}>
      <View
        {...live(isInfo ? 'status' : 'alert')}
        style={[styles.row, title !== undefined && styles.top]}
      >
        <Icon name={icon ?? (isInfo ? 'information-circle' : 'warning')} size={20} color={color} />
        <View style={styles.texts}>
          {title ? <Words kind="title">{title}</Words> : null}
          <Words color={level === 'error' ? color : title ? colors.subtext : colors.text}>
            {text}
          </Words>
        </View>
      </View>
      {children}
    </Card>
  );
}

/**
 * `mainTile` is listed after `tile` where both apply, so its 52 wins over the 40.
 */
const styles = StyleSheet.create({
  card: { gap: space.md },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  top: { alignItems: 'flex-start' },
  tile: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
  mainTile: { width: 52, height: 52, borderRadius: radius.lg },
  texts: { flex: 1, gap: 2 },
});
