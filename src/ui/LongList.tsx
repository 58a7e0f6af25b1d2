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
  /** How far the list is scrolled when it appears. */
  opensAt?: number;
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
  opensAt = 0,
  refreshControl,
  style,
  contentStyle,
}: LongListProps<Item>) {
  const window = useWindowDimensions();
  const [height, setHeight] = useState(window.height);
  const [scrolled, setScrolled] = useState(opensAt);
  const [rowsAt, setRowsAt] = useState(0);
  const view = useRef<ScrollViewInstance>(null);
  const isOpen = useRef(opensAt === 0);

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

  const open = () => {
    if (isOpen.current) return;
    isOpen.current = true;
    view.current?.scrollTo({ y: opensAt, animated: false });
  };

  return (
    <ScrollView
      ref={view}
      refreshControl={refreshControl}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) =>
        setScrolled(Math.floor(nativeEvent.contentOffset.y / STEP_PX) * STEP_PX)
      }
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      onContentSizeChange={open}
      style={style}
      contentContainerStyle={contentStyle}
    >
      {above}
      {items.length > 0 && (
        <View
          onLayout={({ nativeEvent: { layout } }) => {
            setRowsAt(layout.y);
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
