// A scroll view that brings the field being typed into above the soft keyboard.
import {
  createContext,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
} from 'react';
import { ScrollView, type ScrollViewInstance, type ScrollViewProps } from 'react-native';
import { REVEAL_RETRY_MS, revealScrollDelta } from './keyboardRules';
import { focusedField, type Measurable, onSoftKeyboard, type SoftKeyboard } from './softKeyboard';

/** Scrolls just far enough to show this, unless `isWanted` says no meanwhile. */
type BringIntoSight = (view: Measurable, isWanted?: () => boolean) => void;

/** That of the scroll view around, for what is its own to show. */
export const Sight = createContext<BringIntoSight | null>(null);

type KeyboardSafeScrollViewProps = Omit<ScrollViewProps, 'ref'> & {
  ref?: Ref<ScrollViewInstance | null>;
};

export function KeyboardSafeScrollView({
  ref,
  onScroll,
  onLayout,
  ...scrollView
}: KeyboardSafeScrollViewProps) {
  // Kept apart from the caller's `ref`, since this view needs the instance for its own measuring
  // and scrolling; the caller is handed the same one.
  const self = useRef<ScrollViewInstance>(null);
  // Window y of the keyboard's top, null while it is hidden. As a ref it gives a measurement that
  // answers late the present value, not the one from when it was asked.
  const keyboardTop = useRef<number | null>(null);
  // `scrollTo` takes a position from the content's start, but a reveal yields a distance, so the
  // last reported position is kept to add it to.
  const offset = useRef(0);
  useImperativeHandle<ScrollViewInstance | null, ScrollViewInstance | null>(
    ref,
    () => self.current,
  );

  const reveal = () => {
    const field = focusedField();
    // The keyboard may go while the measurements are on their way.
    if (field) bringIntoSight(field, () => keyboardTop.current !== null);
  };

  // Measures the scroll view first and `view` inside its answer, so both are in window
  // coordinates. `isWanted` is asked again at the end, because either answer may come after the
  // reason to scroll has gone.
  const bringIntoSight: BringIntoSight = (view, isWanted = () => true) => {
    if (!isWanted()) return;
    self.current?.getNativeScrollRef()?.measureInWindow((_x, bandTop, _width, bandHeight) => {
      view.measureInWindow((_left, top, _viewWidth, height) => {
        if (!isWanted()) return;
        // The band ends at the keyboard or at the view's own bottom, whichever is higher. With a
        // view from 100 to 700 and a keyboard at 500, a field from 480 to 520 must clear 476, so
        // it moves by 44; from offset 200 that scrolls to 244.
        const bandBottom = Math.min(bandTop + bandHeight, keyboardTop.current ?? Infinity);
        const delta = revealScrollDelta(top, top + height, bandTop, bandBottom);
        if (delta === 0) return;
        self.current?.scrollTo({ y: Math.max(0, offset.current + delta), animated: true });
      });
    });
  };

  // Lets the effect below subscribe once and still call the `reveal` of the latest render.
  const revealFocused = useEffectEvent(reveal);
  useEffect(() => {
    let retry: ReturnType<typeof setTimeout> | undefined;
    const follow = (keyboard: SoftKeyboard | null) => {
      // A retry left from an earlier event must not run after the keyboard has moved or gone.
      clearTimeout(retry);
      keyboardTop.current = keyboard?.screenY ?? null;
      if (!keyboard) return;
      requestAnimationFrame(() => revealFocused());
      // Looks again once a slower layout has settled. If the first scroll was enough, the delta is
      // 0 and nothing moves.
      retry = setTimeout(() => revealFocused(), REVEAL_RETRY_MS);
    };
    const stop = onSoftKeyboard(follow);
    return () => {
      stop();
      clearTimeout(retry);
    };
  }, []);

  return (
    <Sight value={bringIntoSight}>
      <ScrollView
        scrollEventThrottle={16}
        keyboardShouldPersistTaps="handled"
        {...scrollView}
        ref={self}
        onScroll={(event) => {
          offset.current = event.nativeEvent.contentOffset.y;
          onScroll?.(event);
        }}
        onLayout={(event) => {
          onLayout?.(event);
          // The view may have been made smaller around a focused field. Without a keyboard this
          // ends at `isWanted`.
          reveal();
        }}
      />
    </Sight>
  );
}
