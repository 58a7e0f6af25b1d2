import { act, render, screen } from '@testing-library/react-native';
import { Profiler } from 'react';
import { RemoteControls } from '../input/RemoteControls';
import { PointerMark } from './PointerMark';

test('the pointer shows before the first touch, and follows a finger without a render', async () => {
  const controls = new RemoteControls();
  const onRender = jest.fn();
  await render(
    <Profiler id="pointer" onRender={onRender}>
      <PointerMark controls={controls} />
    </Profiler>,
  );
  expect(screen.queryByTestId('pointer')).toBeNull();
  await act(() => {
    controls.viewport.setView({ width: 400, height: 800 });
    controls.viewport.setFrame(1920, 1080);
  });
  expect(screen.getByTestId('pointer')).toBeOnTheScreen();
  expect(controls.pointer.spot.get()).toEqual({ scale: 1, tx: 200, ty: 400 });

  onRender.mockClear();
  await act(() => {
    for (const x of [0, 10, 60]) controls.gestures.update([{ id: 1, x, y: 0 }]);
    controls.gestures.update([]);
  });
  expect(controls.pointer.spot.get().tx).toBeCloseTo(250);
  expect(onRender).not.toHaveBeenCalled();
});

test('each bar knows whether the pointer is under it, for as long as there is one', async () => {
  const controls = new RemoteControls();
  const { viewport, gestures } = controls;
  viewport.setView({ width: 400, height: 800 });
  viewport.setFrame(1080, 2160);
  const { unmount } = await render(<PointerMark controls={controls} />);
  await act(() => {
    for (const y of [0, 10, 380]) gestures.update([{ id: 1, x: 0, y }]);
    gestures.update([]);
  });
  const coveredBy = (height: number) => {
    viewport.setCovered({ head: 50, foot: height });
    return viewport.pointerCover.get();
  };
  expect([10, 100, 10, 100].map(coveredBy)).toEqual([null, 'foot', null, 'foot']);
  // Above a keyboard little of the picture is left, and banners may lie over all of it.
  viewport.setCovered({ head: 800, foot: 100 });
  expect(viewport.pointerCover.get()).toBe('head');
  await act(() => {
    for (const y of [800, 790, 20]) gestures.update([{ id: 1, x: 0, y }]);
    gestures.update([]);
  });
  expect(coveredBy(100)).toBe('head');
  await unmount();
  expect(viewport.pointerCover.get()).toBeNull();
});
