// A scroll view that brings the field being typed into above the soft keyboard.
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { ScrollView, type ScrollViewInstance, type ScrollViewProps } from 'react-native';
import { REVEAL_RETRY_MS, revealScrollDelta } from './keyboardRules';
import { focusedField, onSoftKeyboard, type SoftKeyboard } from './softKeyboard';

type KeyboardSafeScrollViewProps = Omit<ScrollViewProps, 'ref'> & {
  ref?: Ref<ScrollViewInstance | null>;
};

export function KeyboardSafeScrollView({
  ref,
  onScroll,
  onLayout,
  ...scrollView
}: KeyboardSafeScrollViewProps) {
  const self = useRef<ScrollViewInstance>(null);
  const keyboardTop = useRef<number | null>(null);
  const offset = useRef(0);
  useImperativeHandle<ScrollViewInstance | null, ScrollViewInstance | null>(
    ref,
    () => self.current,
  );

  const reveal = () => {
    const field = focusedField();
    if (keyboardTop.current === null || !field) return;
    self.current?.getNativeScrollRef()?.measureInWindow((_x, bandTop, _width, bandHeight) => {
      field.measureInWindow((_left, top, _fieldWidth, height) => {
        // The keyboard may have gone while the answers were on their way.
        if (keyboardTop.current === null) return;
        const bandBottom = Math.min(bandTop + bandHeight, keyboardTop.current);
        const delta = revealScrollDelta(top, top + height, bandTop, bandBottom);
        if (delta === 0) return;
        self.current?.scrollTo({ y: Math.max(0, offset.current + delta), animated: true });
      });
    });
  };

  const revealFocused = useEffectEvent(reveal);
  useEffect(() => {
    let retry: ReturnType<typeof setTimeout> | undefined;
    const follow = (keyboard: SoftKeyboard | null) => {
      clearTimeout(retry);
      keyboardTop.current = keyboard?.screenY ?? null;
      if (!keyboard) return;
      requestAnimationFrame(() => revealFocused());
      retry = setTimeout(() => revealFocused(), REVEAL_RETRY_MS);
    };
    const stop = onSoftKeyboard(follow);
    return () => {
      stop();
      clearTimeout(retry);
    };
  }, []);

  return (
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
        reveal();
      }}
    />
  );
}
