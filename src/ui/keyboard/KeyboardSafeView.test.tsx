/*
 * Drives `KeyboardSafeView` through a keyboard that comes and goes, with the keyboard's source
 * mocked and the measuring function spied on. The test thus decides when the keyboard changes and
 * when each measurement is answered. The view has to be rendered first, since mounting it hands
 * over the callback that plays the keyboard.
 */
import { act, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { View, type ViewInstance } from 'react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { KeyboardSafeView } from './KeyboardSafeView';
import type { SoftKeyboard } from './softKeyboard';

let keyboard: (change: SoftKeyboard | null) => void = () => undefined;
jest.mock('./softKeyboard', () => ({
  onSoftKeyboard: (change: typeof keyboard) => {
    keyboard = change;
    return () => undefined;
  },
}));

holdClock();

test('the bottom padding follows the keyboard, and a late measurement changes nothing', async () => {
  // Every mocked view measures itself through the same function.
  const anyView = createRef<ViewInstance>();
  const opened: boolean[] = [];
  await render(
    <KeyboardSafeView
      testID="sheet"
      style={{ paddingBottom: 16 }}
      bottomInset={34}
      onKeyboardOpenChange={(open) => opened.push(open)}
    >
      <View ref={anyView} />
    </KeyboardSafeView>,
  );
  if (!anyView.current) throw new Error('nothing was drawn');
  const measure = jest.spyOn(anyView.current, 'measureInWindow');
  // Answers the latest measurement with a view 700 high, whose bottom is at 800 by default. With
  // no call recorded it does nothing.
  const answer = (top = 100) => act(() => measure.mock.lastCall?.[0](0, top, 360, 700));
  const show = () => act(() => keyboard({ screenY: 500, height: 300 }));

  // The keyboard comes while the sheet is still sliding up.
  await show();
  // Measured too low: the bottom at 1100 gives an overlap of 600, which the second look must
  // replace.
  await answer(400);
  // Forgets the first request, so that the next answer can go only to one that the timer has
  // caused.
  measure.mockClear();
  await act(() => jest.advanceTimersByTime(300));
  await answer();
  // The bottom at 800 less the keyboard's top at 500 is 300, of which the inset already keeps 34
  // free.
  expect(screen.getByTestId('sheet')).toHaveStyle({ paddingBottom: 16 + 300 - 34 });

  await act(() => keyboard(null));
  expect(screen.getByTestId('sheet')).toHaveStyle({ paddingBottom: 16 });

  await show();
  await act(() => keyboard(null));
  // This answer belongs to a request made while the keyboard was up; it must not bring the padding
  // back.
  await answer();
  expect(screen.getByTestId('sheet')).toHaveStyle({ paddingBottom: 16 });
  expect(opened).toEqual([true, false, true, false]);
});
