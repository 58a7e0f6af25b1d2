/*
 * Mounts the canvas, hands it JPEGs through its `draw` handle and compares the rectangles and
 * images that `drawn()` reports. The tests cover placement with repainting, an image that arrives
 * during a paint, and a changed pixel ratio.
 */
import { act, render } from '@testing-library/react-native';
import { createRef, Profiler } from 'react';
import { PixelRatio } from 'react-native';
import { Store } from '#/common/Store';
import { layOut } from '../../../tests/unit/hands';
import { drawn, jpegOf, undisposed, whileDrawing } from '../../../tests/unit/native/nativeSkia';
import { FrameCanvas, type FrameCanvasHandle } from './FrameCanvas';

test('the last image follows the area, the fit and the zoom; images and zoom cost no render', async () => {
  const canvas = createRef<FrameCanvasHandle>();
  const zoom = new Store({ scale: 1, tx: 0, ty: 0 });
  const onRender = jest.fn();
  const fitted = (fit: 'contain' | 'cover') => (
    <Profiler id="picture" onRender={onRender}>
      <FrameCanvas ref={canvas} fit={fit} zoom={zoom} />
    </Profiler>
  );
  const draw = () => act(() => canvas.current?.draw(jpegOf(200, 100)));
  const expectAt = (x: number, y: number, width: number, height: number) =>
    expect(drawn()).toMatchObject([{ at: { x, y, width, height } }]);

  const { rerender } = await render(fitted('contain'));
  // Drawn before the area is known, so the layout that follows has to paint the same image again.
  await draw();
  await layOut({ width: 400, height: 800 });
  // Contain takes the smaller of 400 / 200 = 2 and 800 / 100 = 8: 400 by 200, with (800 - 200) / 2
  // = 300 above.
  expectAt(0, 300, 400, 200);
  await rerender(fitted('cover'));
  // Cover takes the larger, 8: 1600 by 800, and (400 - 1600) / 2 = -600 to the left.
  expectAt(-600, 0, 1600, 800);

  // The layout and the new fit did render; only what comes after this counts.
  onRender.mockClear();
  await draw();
  await act(() => zoom.set({ scale: 2, tx: -10, ty: -20 }));
  // The zoom applies to the placed picture: -600 * 2 - 10 = -1210 across, 0 * 2 - 20 = -20 down,
  // both sides doubled.
  expectAt(-1210, -20, 3200, 1600);
  expect(onRender).not.toHaveBeenCalled();
  // Each new image disposes of the one before, so just the latest is left.
  expect(undisposed.size).toBe(1);
});

test('the last image of a change shows also when it comes while the one before is drawn', async () => {
  jest.useFakeTimers();
  const canvas = createRef<FrameCanvasHandle>();
  await render(
    <FrameCanvas ref={canvas} fit="contain" zoom={new Store({ scale: 1, tx: 0, ty: 0 })} />,
  );
  const draw = (width: number) => act(async () => void canvas.current?.draw(jpegOf(width, 100)));
  await draw(100);
  await whileDrawing(() => draw(200));
  expect(drawn()).toMatchObject([{ image: jpegOf(100, 100) }]);
  // The second image appears only once time passes, without another call to `draw`.
  jest.advanceTimersByTime(200);
  expect(drawn()).toMatchObject([{ image: jpegOf(200, 100) }]);
  jest.useRealTimers();
});

test('after a change of "Display size" a picture still fills its area', async () => {
  const canvas = createRef<FrameCanvasHandle>();
  await render(
    <FrameCanvas ref={canvas} fit="contain" zoom={new Store({ scale: 2, tx: -10, ty: 0 })} />,
  );
  await layOut({ width: 400, height: 400 });
  const scale = PixelRatio.get();
  // The ratio grows by half after the layout, so the expected numbers do too: 400 * 2 * 1.5 = 1200
  // and -10 * 1.5 = -15.
  jest.spyOn(PixelRatio, 'get').mockReturnValue(scale * 1.5);
  await act(async () => void canvas.current?.draw(jpegOf(100, 100)));
  // In the points that the library still draws in.
  expect(drawn()).toMatchObject([{ at: { x: -15, y: 0, width: 1200, height: 1200 } }]);
});
