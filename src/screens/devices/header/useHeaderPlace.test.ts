import { act, renderHook } from '@testing-library/react-native';
import { InApp } from '#/ui/InApp';
import { useHeaderPlace } from './useHeaderPlace';

test.each([
  ['on its side', { sideBySide: true, tight: false }, 360, 170, [false, true, false]],
  ['upright with room', { sideBySide: false, tight: false }, 900, 630, [false, false, false]],
  ['upright and small', { sideBySide: false, tight: false }, 533, 400, [true, true, true]],
  ['with tall rows', { sideBySide: false, tight: true }, 540, 400, [true, true, true]],
])('a phone %s: the header gives way to a keyboard once, if need be', async (...given) => {
  const [, layout, screen, aboveKeyboard, inList] = given;
  const { result, rerender } = await renderHook(
    ({ typing }: { typing: boolean }) => useHeaderPlace(layout, typing),
    { initialProps: { typing: false }, wrapper: InApp },
  );
  const measure = (part: 'screen' | 'free' | 'header' | 'panel', height: number) =>
    act(async () => result.current.measure(part, height));
  await measure('panel', 240);
  await measure('header', 130);
  await measure('free', screen);
  await measure('screen', screen);
  const seen = [result.current.inList];
  await rerender({ typing: true });
  await measure('free', aboveKeyboard);
  seen.push(result.current.inList);
  // The room is measured only after the keyboard has gone.
  await rerender({ typing: false });
  seen.push(result.current.inList);
  expect(seen).toEqual(inList);
});
