// A row of a tool's list: its texts, and at its end what can be done with it.
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { named } from '#/ui/named';
import { space, useColors } from '#/ui/theme';

type ListRowProps = {
  /** What it is about, for screen readers; its texts say so too. */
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
      {...named(name)}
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
