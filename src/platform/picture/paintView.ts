// Paints a view of the drawing library without React.
import {
  type ISkiaViewApi,
  type SkCanvas,
  Skia,
  type SkiaPictureView,
} from '@shopify/react-native-skia';
import { PixelRatio } from 'react-native';
import { Timer } from '#/common/Timer';
import type { ZoomSource } from './zoom';

declare global {
  /** The drawing library's own way past React. */
  var SkiaViewApi: ISkiaViewApi;
}

/** The library goes on with the density that it found at its start, also after a change of "Display size". */
const libraryDensity = PixelRatio.get();

/** Longer than any view takes to draw. */
const REDRAW_AFTER_MS = 100;
type View = Pick<SkiaPictureView, 'nativeId'>;
const redraws = new WeakMap<View, Timer>();

/** The library drops what it is asked for while it draws, and the last picture of a change with it. */
function drawOnceMore(view: View): void {
  const timer = redraws.get(view) ?? new Timer();
  redraws.set(view, timer);
  timer.start(REDRAW_AFTER_MS, () => SkiaViewApi.requestRedraw(view.nativeId));
}

/** `draw` works in view points of the unzoomed picture; what it draws stays sharp at every zoom. */
export function paintView(
  view: View | null,
  zoom: ZoomSource,
  draw: (canvas: SkCanvas) => void,
): void {
  if (!view) return;
  const { scale, tx, ty } = zoom.get();
  const recorder = Skia.PictureRecorder();
  const canvas = recorder.beginRecording();
  const density = PixelRatio.get() / libraryDensity;
  canvas.scale(density, density);
  canvas.translate(tx, ty);
  canvas.scale(scale, scale);
  draw(canvas);
  const picture = recorder.finishRecordingAsPicture();
  // The view holds the picture from here on, and redraws itself.
  SkiaViewApi.setJsiProperty(view.nativeId, 'picture', picture);
  drawOnceMore(view);
  picture.dispose();
  recorder.dispose();
}
