// The page of a list that comes from the service: what stays above it, the word on a failed load, and
// then a spinner, the rows or the fact that there are none.
import { type ReactElement, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import type { IconName } from '#/ui/Icon';
import { LoadErrorBanner } from '#/ui/LoadErrorBanner';
import { LoadingPage } from '#/ui/LoadingPage';
import { LongList } from '#/ui/LongList';
import { Placeholder } from '#/ui/Placeholder';
import { PAGE_COLUMN } from '#/ui/pageColumn';
import { rowTops } from '#/ui/rowsInSight';
import { space } from '#/ui/theme';
import type { Failure } from './useRecords';

type RowsProps<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  draw: (item: Item) => ReactElement;
  /** What a row counts for until it has been seen. */
  usualHeight: number;
  below?: ReactNode;
};

type ListPageProps<Item> = RowsProps<Item> & {
  state: { loading: boolean; loadedAt: number | null; error: Failure | null };
  onRetry: () => void;
  empty: { icon: IconName; text: TextKey };
  /** When it changes, the list begins at its top again. */
  arrangement?: string;
  above: ReactNode;
};

export function ListPage<Item>({
  state,
  onRetry,
  empty,
  arrangement,
  above,
  ...rows
}: ListPageProps<Item>) {
  const t = useTexts();
  const { loading, loadedAt, error } = state;
  const body = () => {
    if (loading) return <LoadingPage />;
    if (rows.items.length > 0) return <Rows key={arrangement} {...rows} />;
    // Of a list that never came, nobody knows whether it is empty.
    return loadedAt !== null && <Placeholder icon={empty.icon} text={t(empty.text)} />;
  };
  return (
    <>
      <View style={[PAGE_COLUMN, styles.above]}>
        {above}
        {error && <LoadErrorBanner text={t(error.error, error.values)} onRetry={onRetry} />}
      </View>
      {body()}
    </>
  );
}

/** Texts wrap, so each row tells its height when it is drawn. */
function Rows<Item>({ items, keyOf, draw, usualHeight, below }: RowsProps<Item>) {
  const [heights, setHeights] = useState<ReadonlyMap<string, number>>(new Map());
  const note = (key: string, height: number) =>
    setHeights((known) =>
      Math.abs((known.get(key) ?? usualHeight) - height) < 0.5
        ? known
        : new Map(known).set(key, height),
    );
  return (
    <LongList
      items={items}
      tops={rowTops(items.map((item) => heights.get(keyOf(item)) ?? usualHeight))}
      draw={(item) => (
        <View
          key={keyOf(item)}
          onLayout={({ nativeEvent }) => note(keyOf(item), nativeEvent.layout.height)}
          style={styles.row}
        >
          {draw(item)}
        </View>
      )}
      below={below}
      style={styles.list}
      contentStyle={[PAGE_COLUMN, styles.rows]}
    />
  );
}

const styles = StyleSheet.create({
  above: { gap: space.sm, paddingVertical: space.md },
  list: { flex: 1 },
  rows: { paddingBottom: space.lg },
  row: { paddingBottom: space.sm },
});
