// A view that keeps its content above the soft keyboard: it pads its own bottom by what the
// keyboard covers of it.
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View, type ViewInstance, type ViewProps } from 'react-native';
import { Timer } from '#/common/Timer';
import {
  basePaddingBottom,
  keyboardDiagLine,
  keyboardOverlap,
  keyboardPadding,
  REVEAL_RETRY_MS,
} from './keyboardRules';
import { onSoftKeyboard, type SoftKeyboard } from './softKeyboard';

type KeyboardSafeViewProps = ViewProps & {
  /** Bottom space that the content keeps free anyway, usually `bottom` of `useSheetBottomInset`. */
  bottomInset?: number;
  /** Logs every measurement under this name. */
  diagName?: string;
  onKeyboardOpenChange?: (open: boolean) => void;
};

export function KeyboardSafeView({
  style,
  onLayout,
  bottomInset = 0,
  diagName,
  onKeyboardOpenChange,
  ...view
}: KeyboardSafeViewProps) {
  const self = useRef<ViewInstance>(null);
  const keyboard = useRef<SoftKeyboard | null>(null);
  const [overlap, setOverlap] = useState(0);
  const [secondLook] = useState(() => new Timer());

  const log = (event: string, covered: number, viewY?: number, viewH?: number) => {
    if (!diagName) return;
    const { screenY, height } = keyboard.current ?? {};
    const padding = keyboardPadding(covered, bottomInset);
    const known = { screenY, kbH: height, kbTop: screenY, viewY, viewH };
    console.info(
      keyboardDiagLine(diagName, event, { ...known, overlap: covered, bottomInset, padding }),
    );
  };

  const measure = (event: string) => {
    if (!keyboard.current) {
      setOverlap(0);
      return;
    }
    self.current?.measureInWindow((_left, top, _width, height) => {
      // The keyboard may have gone while the answer was on its way.
      const covered = keyboardOverlap(top + height, keyboard.current?.screenY ?? null);
      setOverlap(covered);
      log(event, covered, top, height);
    });
  };

  const follow = useEffectEvent((next: SoftKeyboard | null) => {
    keyboard.current = next;
    onKeyboardOpenChange?.(next !== null);
    if (next) {
      measure('show');
      // A sheet that is still sliding up is measured where it set out.
      secondLook.start(REVEAL_RETRY_MS, () => measure('show'));
      return;
    }
    setOverlap(0);
    log('hide', 0);
  });
  useEffect(() => onSoftKeyboard((next) => follow(next)), []);
  useEffect(() => () => secondLook.stop(), [secondLook]);

  const extra = keyboardPadding(overlap, bottomInset);
  const base = basePaddingBottom(StyleSheet.flatten(style));
  return (
    <View
      {...view}
      ref={self}
      onLayout={(event) => {
        onLayout?.(event);
        measure('layout');
      }}
      style={[style, extra > 0 && base !== null && { paddingBottom: base + extra }]}
    />
  );
}
