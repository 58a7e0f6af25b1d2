// A row of a tool's list: its texts, and at its end what can be done with it.
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space, useColors } from '#/ui/theme';

type ListRowProps = {
  /** By which screen readers tell its buttons from those of the next row. */
  name: string;
  height?: number;
  end?: ReactNode;
  children: ReactNode;
};

export function ListRow({ name, height, end, children }: ListRowProps) {
  const { borderStrong } = useColors();
  return (
    <View
      role="listitem"
      aria-label={name}
      style={[styles.row, { minHeight: height, borderTopColor: borderStrong }]}
    >
      <View style={styles.texts}>{children}</View>
      {end}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    marginHorizontal: space.lg,
    paddingVertical: space.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  texts: { flex: 1, gap: 2 },
});
