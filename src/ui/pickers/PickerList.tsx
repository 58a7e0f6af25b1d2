// The rows of a picker sheet, the chosen one marked and in sight when the sheet opens.
import { useRef } from 'react';
import {
  Pressable,
  type ScrollViewInstance,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { chosen } from '../chosen';
import { Icon } from '../Icon';
import { KeyboardSafeScrollView } from '../keyboard/KeyboardSafeScrollView';
import { textStartStyle } from '../rtl';
import { font, radius, space, useColors } from '../theme';

export type PickerRow = {
  code: string;
  label: string;
  sublabel?: string | undefined;
  a11yLabel?: string | undefined;
  dotColor?: string | undefined;
  testID?: string | undefined;
  dotTestID?: string | undefined;
};

type PickerListProps = {
  rows: readonly PickerRow[];
  selected: string | undefined;
  onSelect: (code: string) => void;
};

export function PickerList({ rows, selected, onSelect }: PickerListProps) {
  const colors = useColors();
  const window = useWindowDimensions();
  const list = useRef<ScrollViewInstance>(null);
  const shownOnce = useRef(false);

  const showSelected = (top: number) => {
    if (shownOnce.current) return;
    shownOnce.current = true;
    list.current?.scrollTo({ y: Math.max(0, top - 2 * ROW_HEIGHT), animated: false });
  };

  return (
    <KeyboardSafeScrollView
      ref={list}
      style={[styles.list, { maxHeight: Math.round(window.height * 0.55) }]}
      contentContainerStyle={styles.rows}
    >
      {rows.map((row) => {
        const isSelected = row.code === selected;
        return (
          <Pressable
            key={row.code}
            role="button"
            aria-label={row.a11yLabel ?? row.label}
            {...chosen(isSelected)}
            testID={row.testID}
            onPress={() => onSelect(row.code)}
            onLayout={
              isSelected ? ({ nativeEvent }) => showSelected(nativeEvent.layout.y) : undefined
            }
            style={({ pressed }) => [
              styles.row,
              isSelected && { backgroundColor: colors.accentSoft },
              pressed && styles.pressed,
            ]}
          >
            {row.dotColor && (
              <View
                testID={row.dotTestID}
                style={[styles.dot, { backgroundColor: row.dotColor }]}
              />
            )}
            <View style={styles.texts}>
              <Text
                numberOfLines={1}
                style={[styles.label, textStartStyle(), { color: colors.text }]}
              >
                {row.label}
              </Text>
              {row.sublabel ? (
                <Text style={[styles.sublabel, textStartStyle(), { color: colors.subtext }]}>
                  {row.sublabel}
                </Text>
              ) : null}
            </View>
            {isSelected && <Icon name="checkmark" size={20} color={colors.accent} />}
          </Pressable>
        );
      })}
    </KeyboardSafeScrollView>
  );
}

const ROW_HEIGHT = 48;

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  rows: { padding: space.sm },
  row: {
    minHeight: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.md,
  },
  pressed: { opacity: 0.6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  texts: { flex: 1, gap: 2 },
  label: { fontSize: font.body, fontWeight: '500' },
  sublabel: { fontSize: font.caption },
});
