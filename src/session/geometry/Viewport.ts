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
import { hostToViewPoint, normToBasePx, viewToNorm } from './pointMapping';
import { clampZoomPan, followPointer, NO_ZOOM, type ZoomState } from './zoom';

export class Viewport {
  /** What every picture layer shows; set only when a value has changed. */
  readonly zoom = new Store<ZoomState>(NO_ZOOM);
  readonly frame = new Store<FrameSize | null>(null);
  #view: ViewSize | null = null;
  #fit: PictureFit = 'contain';
  /** Where the remote pointer was last. */
  #pointer: Point | null = null;

  /** Null until both the area and the remote screen have a size. */
  get rect(): RenderedRect | null {
    return computeRenderedRect(this.#view, this.frame.get(), this.#fit);
  }

  /** The phone was turned, or its keyboard takes some of the room: whoever works on a magnified detail
   * still sees it. */
  setView({ width, height }: ViewSize): void {
    const { rect: before } = this;
    this.#view = { width, height };
    const { rect: now } = this;
    const zoom = this.zoom.get();
    this.applyZoom(before && now ? this.#keepInSight(zoom, before, now) : zoom);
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
  followCursor(pointer: Point): void {
    this.#pointer = pointer;
    const { rect } = this;
    if (rect) this.applyZoom(followPointer(this.zoom.get(), rect, pointer));
  }

  /** What the viewer looks at lies at the same share of the new view as it did of the old. */
  #keepInSight(zoom: ZoomState, before: RenderedRect, now: RenderedRect): ZoomState {
    const { width, height } = before.view;
    const focus = this.#focus(zoom, before);
    const target = normToBasePx(viewToNorm(focus, before, zoom), now);
    return {
      scale: zoom.scale,
      tx: (focus.x / width) * now.view.width - zoom.scale * target.x,
      ty: (focus.y / height) * now.view.height - zoom.scale * target.y,
    };
  }

  /** Where the pointer shows, or the middle of the view when it is out of sight. */
  #focus(zoom: ZoomState, rect: RenderedRect): Point {
    const { width, height } = rect.view;
    const pointer = this.#pointer && hostToViewPoint(this.#pointer, rect, zoom);
    const isSeen =
      pointer && pointer.x >= 0 && pointer.x <= width && pointer.y >= 0 && pointer.y <= height;
    return isSeen ? pointer : { x: width / 2, y: height / 2 };
  }
}
