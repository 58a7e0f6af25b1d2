// One group of samples under its name; groups stand side by side where there is room.
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SectionLabel } from '../SectionLabel';
import { space } from '../theme';

export function Samples({ of, children }: { of: string; children: ReactNode }) {
  return (
    <View style={styles.group}>
      <SectionLabel>{of}</SectionLabel>
      <View style={styles.samples}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  group: { flexGrow: 1, flexShrink: 1, flexBasis: 330, minWidth: 0 },
  samples: { gap: space.md },
});
