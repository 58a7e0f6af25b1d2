// Paints a view of the drawing library without React.
import {
  type ISkiaViewApi,
  type SkCanvas,
  Skia,
  type SkiaPictureView,
} from '@shopify/react-native-skia';
import type { ZoomSource } from './zoom';

declare global {
  /** The drawing library's own way past React. */
  var SkiaViewApi: ISkiaViewApi;
}

/** `draw` works in view points of the unzoomed picture; what it draws stays sharp at every zoom. */
export function paintView(
  view: SkiaPictureView | null,
  zoom: ZoomSource,
  draw: (canvas: SkCanvas) => void,
): void {
  if (!view) return;
  const { scale, tx, ty } = zoom.get();
  const recorder = Skia.PictureRecorder();
  const canvas = recorder.beginRecording();
  canvas.translate(tx, ty);
  canvas.scale(scale, scale);
  draw(canvas);
  const picture = recorder.finishRecordingAsPicture();
  // The view holds the picture from here on, and redraws itself.
  SkiaViewApi.setJsiProperty(view.nativeId, 'picture', picture);
  picture.dispose();
  recorder.dispose();
}
