// What opens above the bottom bar: no wider than it reads well, and never higher than the room there.
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { space } from '#/ui/theme';
import { useBackButton } from '#/ui/useBackButton';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';

export const WIDEST = 720;
const LEAST_CELL = 76;
const ROOMY_CELL = 104;
/** A word of more letters would break in the middle in the least cell. */
const FITTING_WORD = 11;
/** The bottom bar below it, the top bar above it, and the air between them. */
const TAKEN_HEIGHT = 150;

type DockPanelProps = {
  name: 'more' | 'system' | 'displays';
  label: string;
  children: ReactNode;
};

export function DockPanel({ name, label, children }: DockPanelProps) {
  const { panels } = useSession();
  const { height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const maxHeight = Math.max(120, height - insets.top - insets.bottom - TAKEN_HEIGHT);
  useSecondTapShield(name);
  useBackButton(() => panels.toggle(name, false));
  return (
    <View role="group" aria-label={label} style={styles.panel}>
      <ScrollView style={{ maxHeight }} contentContainerStyle={styles.content}>
        {children}
      </ScrollView>
    </View>
  );
}

type ToolGridProps = {
  labels: readonly string[];
  children: (cell: { width: number }) => ReactNode;
};

/** Buttons in columns of one width, as many as fit. */
export function ToolGrid({ labels, children }: ToolGridProps) {
  const { fontScale, ...window } = useWindowDimensions();
  const [width, setWidth] = useState(Math.min(window.width, WIDEST) - 4 * space.sm);
  const words = labels.flatMap((label) => label.split(' '));
  const cell = words.some(({ length }) => length > FITTING_WORD) ? ROOMY_CELL : LEAST_CELL;
  const columns = Math.max(2, Math.floor(width / (cell * fontScale)));
  return (
    <View style={styles.grid} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {children({ width: Math.floor(width / columns) })}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    width: '100%',
    maxWidth: WIDEST,
    overflow: 'hidden',
    borderRadius: sessionRadius.panel,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: sessionColors.border,
    backgroundColor: sessionColors.panel,
  },
  content: { padding: space.sm, gap: space.sm },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
});
