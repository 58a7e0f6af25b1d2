// A list of any length that stays quick: only the rows in sight and some around them exist. They come
// and go one by one, so that no frame has much to do.
import { type ReactElement, type ReactNode, useRef, useState } from 'react';
import {
  type RefreshControlProps,
  ScrollView,
  type ScrollViewInstance,
  type StyleProp,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { rowsInSight } from './rowsInSight';

/** How far beyond the edges rows are kept ready. */
const AHEAD_PX = 400;
/** Scrolling by less changes nothing. */
const STEP_PX = 64;
const TOP = { y: 0, rowsAt: 0 };

/** How far a list is scrolled, and how far below the top of its content the items begin. */
export type ListPlace = { y: number; rowsAt: number };

/** What lies above the items may change meanwhile: then the same ones are in sight all the same. */
function offsetFor(place: ListPlace, rowsAt: number): number {
  return place.y > place.rowsAt ? place.y - place.rowsAt + rowsAt : place.y;
}

type LongListProps<Item> = {
  items: readonly Item[];
  /** Where each item begins, and at the end where the last one ends. A few points more or less do no
   * harm. */
  tops: readonly number[];
  /** Gives an element with a key. */
  draw: (item: Item) => ReactElement;
  above?: ReactNode;
  below?: ReactNode;
  /** Hears how far below the top of the content the items begin. */
  onItemsPlace?: (y: number) => void;
  /** Where the list is when it appears. */
  opensAt?: ListPlace | undefined;
  /** Hears where it is, for the next time. */
  onPlace?: (place: ListPlace) => void;
  refreshControl?: ReactElement<RefreshControlProps>;
  style: StyleProp<ViewStyle>;
  contentStyle: StyleProp<ViewStyle>;
};

export function LongList<Item>({
  items,
  tops,
  draw,
  above,
  below,
  onItemsPlace,
  opensAt = TOP,
  onPlace,
  refreshControl,
  style,
  contentStyle,
}: LongListProps<Item>) {
  const window = useWindowDimensions();
  const [height, setHeight] = useState(window.height);
  const [start] = useState(opensAt);
  const [scrolled, setScrolled] = useState(start.y);
  const [rowsAt, setRowsAt] = useState(start.rowsAt);
  const view = useRef<ScrollViewInstance>(null);
  /** Where the list has put itself, until its user scrolls. */
  const opened = useRef<number | null>(0);

  const length = tops[items.length] ?? 0;
  // A list that has become shorter, or never was long enough, may not yet have told where it stands.
  const inSight = Math.min(scrolled - rowsAt, Math.max(0, length - height));
  const { first, end } = rowsInSight(
    tops,
    inSight - AHEAD_PX,
    inSight + height + STEP_PX + AHEAD_PX,
  );
  const spaceBefore = tops[first] ?? 0;
  const spaceAfter = length - (tops[end] ?? 0);

  const open = (itemsAt: number) => {
    const y = offsetFor(start, itemsAt);
    if (opened.current === null || opened.current === y) return;
    opened.current = y;
    view.current?.scrollTo({ y, animated: false });
  };

  return (
    <ScrollView
      ref={view}
      refreshControl={refreshControl}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        const { y } = nativeEvent.contentOffset;
        setScrolled(Math.floor(y / STEP_PX) * STEP_PX);
        if (opened.current !== null && Math.abs(y - opened.current) > 1) opened.current = null;
        // A browser tells once more after the list has gone, and then it is at its top.
        if (view.current) onPlace?.({ y, rowsAt });
      }}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={style}
      contentContainerStyle={contentStyle}
    >
      {above}
      {items.length > 0 && (
        <View
          onLayout={({ nativeEvent: { layout } }) => {
            setRowsAt(layout.y);
            open(layout.y);
            onItemsPlace?.(layout.y);
          }}
        >
          <View style={{ height: spaceBefore }} />
          {items.slice(first, end).map(draw)}
          <View style={{ height: spaceAfter }} />
        </View>
      )}
      {below}
    </ScrollView>
  );
}
