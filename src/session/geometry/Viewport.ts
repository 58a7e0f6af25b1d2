// The picture's place on the screen: its area, the remote screen's size, the fit and the zoom. Every
// change of zoom goes through here, so the picture is never out of bounds.
import { Store } from '#/common/Store';
import {
  computeRenderedRect,
  type FrameSize,
  isReal,
  type PictureFit,
  type Point,
  type RenderedRect,
  type ViewSize,
} from './pictureRect';
import { clampZoomPan, followPointer, NO_ZOOM, type ZoomState } from './zoom';

export class Viewport {
  /** What every picture layer shows; set only when a value has changed. */
  readonly zoom = new Store<ZoomState>(NO_ZOOM);
  readonly frame = new Store<FrameSize | null>(null);
  #view: ViewSize | null = null;
  #fit: PictureFit = 'contain';

  /** Null until both the area and the remote screen have a size. */
  get rect(): RenderedRect | null {
    return computeRenderedRect(this.#view, this.frame.get(), this.#fit);
  }

  setView({ width, height }: ViewSize): void {
    this.#view = { width, height };
    this.applyZoom(this.zoom.get());
  }

  /** A frame without a size says nothing of the screen: the last known one stays. */
  setFrame(w: number, h: number): void {
    const known = this.frame.get();
    if (!isReal(w, h) || (known?.w === w && known.h === h)) return;
    this.frame.set({ w, h });
    this.applyZoom(this.zoom.get());
  }

  setFit(fit: PictureFit): void {
    this.#fit = fit;
    this.applyZoom(this.zoom.get());
  }

  applyZoom(wish: ZoomState): void {
    const zoom = clampZoomPan({
      ...wish,
      view: this.#view,
      remote: this.frame.get(),
      fit: this.#fit,
    });
    const { scale, tx, ty } = this.zoom.get();
    if (zoom.scale !== scale || zoom.tx !== tx || zoom.ty !== ty) this.zoom.set(zoom);
  }

  resetZoom(): void {
    this.applyZoom(NO_ZOOM);
  }

  /** Keeps the remote pointer in sight while the picture is zoomed. */
  follow(pointer: Point): void {
    const { rect } = this;
    if (rect) this.applyZoom(followPointer(this.zoom.get(), rect, pointer));
  }
}
