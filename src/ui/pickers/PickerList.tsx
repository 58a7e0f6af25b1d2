// The rows of a picker sheet, the chosen one marked and in sight when the sheet opens.
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { chosen } from '../chosen';
import { described } from '../described';
import { Icon } from '../Icon';
import { LongList } from '../LongList';
import { rowTops } from '../rowsInSight';
import { textStartStyle } from '../rtl';
import { font, radius, space, useColors } from '../theme';

/**
 * `code` is the row's key, its part of the test identifier and what `onSelect` hands back, so it
 * must be unique within a list. Of the optional parts only `sublabel` changes the height of a row.
 */
export type PickerRow = {
  code: string;
  label: string;
  sublabel?: string | undefined;
  /** Spoken in place of the label. */
  a11yLabel?: string | undefined;
  /** Draws a dot of this colour before the label. */
  dotColor?: string | undefined;
};

type PickerListProps = {
  rows: readonly PickerRow[];
  selected: string | undefined;
  onSelect: (code: string) => void;
  /** The rows and the dots build their own identifiers on it. */
  testID?: string | undefined;
};

/**
 * Heights at font scale 1, used both by `rowHeight` and by the styles below. The list places its
 * rows by computed heights, so the two must not drift apart.
 */
const ROW = { least: 48, label: 20, sublabel: 16, gap: 2 } as const;

/** Text grows with the system's font size; the space around it doesn't. */
function rowHeight({ sublabel }: PickerRow, fontScale: number): number {
  // At scale 1 a row with a sublabel is 20 + 16 + 2 = 38 high, with the padding 54; one without is
  // 20 + 16 = 36 and is raised to 48. At scale 2 they come to 90 and 56.
  const texts = ROW.label * fontScale + (sublabel ? ROW.sublabel * fontScale + ROW.gap : 0);
  return Math.max(ROW.least, texts + 2 * space.sm);
}

export function PickerList({ rows, selected, onSelect, testID }: PickerListProps) {
  const colors = useColors();
  const { height, fontScale } = useWindowDimensions();
  const tops = rowTops(rows.map((row) => rowHeight(row, fontScale)));
  // When no row is selected `findIndex` gives -1, there is no such top, and the list opens at its
  // beginning. The same holds for an empty list.
  const selectedTop = tops[rows.findIndex(({ code }) => code === selected)] ?? 0;
  // Without a `testID` the parts get none either, instead of one that begins with "undefined".
  const id = (part: string) => testID && `${testID}-${part}`;

  const draw = (row: PickerRow) => {
    const isSelected = row.code === selected;
    return (
      <Pressable
        key={row.code}
        role="button"
        aria-label={row.a11yLabel ?? row.label}
        {...described(row.sublabel)}
        {...chosen(isSelected)}
        testID={id(row.code)}
        onPress={() => onSelect(row.code)}
        style={({ pressed }) => [
          styles.row,
          isSelected && { backgroundColor: colors.accentSoft },
          pressed && styles.pressed,
        ]}
      >
        {row.dotColor && (
          <View
            testID={id(`dot-${row.code}`)}
            style={[styles.dot, { backgroundColor: row.dotColor }]}
          />
        )}
        <View style={styles.texts}>
          <Text numberOfLines={1} style={[styles.label, textStartStyle(), { color: colors.text }]}>
            {row.label}
          </Text>
          {row.sublabel ? (
            <Text
              numberOfLines={1}
              style={[styles.sublabel, textStartStyle(), { color: colors.subtext }]}
            >
              {row.sublabel}
            </Text>
          ) : null}
        </View>
        {isSelected && <Icon name="checkmark" size={20} color={colors.accent} />}
      </Pressable>
    );
  };

  // Opens two least rows above the chosen one, so that what comes before it is in sight too. With
  // rows of 54, the sixth begins at 270 and the list opens at 174; for the first rows the
  // difference would be negative and is held at 0. The list takes at most 55 % of the window's
  // height.
  return (
    <LongList
      items={rows}
      tops={tops}
      draw={draw}
      opensAt={{ y: Math.max(0, selectedTop - 2 * ROW.least), rowsAt: 0 }}
      style={[styles.list, { maxHeight: Math.round(height * 0.55) }]}
      contentStyle={styles.rows}
    />
  );
}

/**
 * `minHeight`, the vertical padding, the gap between the texts and their line heights are the
 * terms that `rowHeight` adds up; a change to one of them belongs there as well. Each text keeps
 * to one line for the same reason.
 */
const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  rows: { padding: space.sm },
  row: {
    minHeight: ROW.least,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.md,
  },
  pressed: { opacity: 0.6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  texts: { flex: 1, gap: ROW.gap },
  label: { fontSize: font.body, lineHeight: ROW.label, fontWeight: '500' },
  sublabel: { fontSize: font.caption, lineHeight: ROW.sublabel },
});
