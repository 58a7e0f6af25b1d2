// The look of a row in the contacts and the histories: a card with a glyph, a few lines and its buttons.
import type { ReactNode } from 'react';
import { StyleSheet, Text, type TextProps, useWindowDimensions, View } from 'react-native';
import { Icon, type IconName } from '#/ui/Icon';
import { named } from '#/ui/named';
import { textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';

const HEAD = 110;

type RecordRowProps = {
  /** What the row is about, for screen readers; its texts say so too. */
  label: string;
  start: ReactNode;
  /** Shares its width with the buttons; the lines below it have all of it. */
  head: ReactNode;
  buttons?: ReactNode;
  children?: ReactNode;
};

export function RecordRow({ label, start, head, buttons, children }: RecordRowProps) {
  const { cardBg, border } = useColors();
  const { fontScale } = useWindowDimensions();
  return (
    <View
      role="group"
      {...named(label)}
      style={[styles.row, { backgroundColor: cardBg, borderColor: border }]}
    >
      {start}
      <View style={styles.body}>
        <View style={styles.top}>
          <View style={[styles.head, { flexBasis: HEAD * fontScale }]}>{head}</View>
          {buttons && <View style={styles.buttons}>{buttons}</View>}
        </View>
        {children && <View style={styles.lines}>{children}</View>}
      </View>
    </View>
  );
}

export function RowTile({ icon, plain = false }: { icon: IconName; plain?: boolean }) {
  const colors = useColors();
  return (
    <View style={[styles.tile, { backgroundColor: plain ? colors.bg : colors.accentSoft }]}>
      <Icon name={icon} size={18} color={plain ? colors.subtext : colors.accent} />
    </View>
  );
}

/** Badges, after a title if there is one; they go to the next line where they lack room. */
export function BadgeLine({ title, children }: { title?: string; children?: ReactNode }) {
  const { text } = useColors();
  return (
    <View style={styles.badges}>
      {title !== undefined && (
        <Text numberOfLines={1} style={[styles.title, textStartStyle(), { color: text }]}>
          {title}
        </Text>
      )}
      {children}
    </View>
  );
}

type BadgeProps = { text: string; icon?: IconName; plain?: boolean };

export function Badge({ text, icon, plain = false }: BadgeProps) {
  const colors = useColors();
  const color = plain ? colors.subtext : colors.accent;
  return (
    <View style={[styles.badge, { backgroundColor: plain ? colors.bg : colors.accentSoft }]}>
      {icon && <Icon name={icon} size={12} color={color} />}
      <Text numberOfLines={1} style={[styles.badgeText, { color }]}>
        {text}
      </Text>
    </View>
  );
}

export function Detail({ style, ...text }: TextProps) {
  const { subtext } = useColors();
  return <Text {...text} style={[styles.detail, textStartStyle(), { color: subtext }, style]} />;
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    paddingHorizontal: space.xs,
    paddingVertical: space.sm,
    borderRadius: radius.lg,
    borderWidth: StyleSheet.hairlineWidth,
  },
  body: { flex: 1, minWidth: 0, paddingStart: space.xs },
  top: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end' },
  buttons: { flexDirection: 'row' },
  head: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
    minHeight: 40,
    justifyContent: 'center',
    paddingVertical: space.xs,
  },
  lines: { gap: space.xs, paddingEnd: space.sm, paddingBottom: space.xs },
  tile: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 2,
    marginHorizontal: space.sm,
    borderRadius: radius.md,
  },
  badges: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: space.xs + 2,
    rowGap: space.xs,
  },
  title: { maxWidth: '100%', fontSize: font.body, lineHeight: 20, fontWeight: '700' },
  badge: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: space.sm,
    paddingVertical: 2,
    borderRadius: radius.pill,
  },
  badgeText: { flexShrink: 1, fontSize: font.micro, lineHeight: 16, fontWeight: '600' },
  detail: { fontSize: font.caption, lineHeight: 17 },
});
