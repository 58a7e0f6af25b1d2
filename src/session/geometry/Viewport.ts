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
import { hostToViewPoint, normToBasePx, viewPointToHost, viewToNorm } from './pointMapping';
import {
  clampZoomPan,
  followPointer,
  into,
  isZoomed,
  NO_ZOOM,
  wellInside,
  type ZoomState,
} from './zoom';

/** How much of the view the session's bars lie over, at its upper and at its lower edge. */
type Covered = { head: number; foot: number };

export class Viewport {
  /** What every picture layer shows; set only when a value has changed. */
  readonly zoom = new Store<ZoomState>(NO_ZOOM);
  /** While fingers hold the picture, it says what was so before: the screen makes room for a magnified one,
   * and would pull it away from under them. */
  readonly isMagnified = new Store(false);
  readonly frame = new Store<FrameSize | null>(null);
  /** Where the picture lies while nothing is zoomed; null until both its area and the remote screen have a
   * size. */
  readonly place = new Store<RenderedRect | null>(null);
  /** Where a bar of the session lies over the place where the next tap will go. */
  readonly pointerCover = new Store<keyof Covered | null>(null);
  readonly #listeners = new Set<() => void>();
  #view: ViewSize | null = null;
  #fit: PictureFit = 'contain';
  #covered: Covered = { head: 0, foot: 0 };
  #markY: number | null = null;
  #pointer: Point | null = null;
  #isHeld = false;

  /** Where the remote pointer is, in remote pixels with their fractions; null until the picture has a size. */
  get pointer(): Point | null {
    return this.#pointer;
  }

  /** Whether the viewer sees where the next tap will go. */
  get showsPointer(): boolean {
    return this.#markY !== null;
  }

  /** Two fingers are on it. */
  get isHeld(): boolean {
    return this.#isHeld;
  }

  get rect(): RenderedRect | null {
    return this.place.get();
  }

  /** Calls the listener once the picture lies elsewhere on the screen, whatever has moved it. */
  onMove(listener: () => void): void {
    this.#listeners.add(listener);
  }

  /** The phone was turned, or its keyboard takes some of the room: whoever works on a magnified detail
   * still sees it. */
  setView({ width, height }: ViewSize): void {
    const { rect: before } = this;
    this.#view = { width, height };
    this.#layOut();
    const { rect: now } = this;
    const zoom = this.zoom.get();
    this.applyZoom(before && now ? this.#keepInSight(zoom, before, now) : zoom);
  }

  setCovered(covered: Covered): void {
    this.#covered = covered;
    this.notePointer(this.#markY);
  }

  /** The pointer's mark shows at this height of the view; null once there is none. */
  notePointer(y: number | null): void {
    const { rect } = this;
    this.#markY = y;
    const { head, foot } = this.#covered;
    const isShown = rect !== null && y !== null;
    const isUnderFoot = isShown && y > rect.view.height - foot;
    const cover = isShown && y < head ? 'head' : isUnderFoot ? 'foot' : null;
    if (cover !== this.pointerCover.get()) this.pointerCover.set(cover);
  }

  /** A frame without a size says nothing of the screen: the last known one stays. */
  setFrame(w: number, h: number): void {
    const known = this.frame.get();
    if (!isReal(w, h) || (known?.w === w && known.h === h)) return;
    this.frame.set({ w, h });
    this.#layOut();
    this.applyZoom(this.zoom.get());
  }

  setFit(fit: PictureFit): void {
    this.#fit = fit;
    this.#layOut();
    this.applyZoom(this.zoom.get());
  }

  hold(isHeld: boolean): void {
    this.#isHeld = isHeld;
    this.#tellMagnified();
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
    this.#tellMagnified();
    for (const listener of this.#listeners) listener();
  }

  resetZoom(): void {
    this.applyZoom(NO_ZOOM);
  }

  /** Puts the remote pointer there, and keeps it in sight while the picture is zoomed. */
  followCursor(pointer: Point): void {
    const { rect } = this;
    const zoom = this.zoom.get();
    const before = this.#pointer;
    this.#pointer = pointer;
    if (!rect) return;
    const from = before && isSeen(before, rect, zoom) ? hostToViewPoint(before, rect, zoom) : null;
    this.applyZoom(followPointer(zoom, rect, pointer, from, this.#covered.foot));
  }

  /** This place of the remote screen, or the nearest that shows, well inside the view. What is under the bar
   * shows to whoever has gone there, not to whoever has moved a magnified picture. */
  nearestInSight(place: Point, wasPictureMoved = false): Point {
    const { rect } = this;
    const zoom = this.zoom.get();
    if (!rect) return place;
    const { width, height } = rect.view;
    const { x, y } = hostToViewPoint(place, rect, zoom);
    const isUnderBar = wasPictureMoved && isZoomed(zoom) && y > height - this.#covered.foot;
    if (isSeen(place, rect, zoom) && !isUnderBar) return place;
    const nearest = {
      x: into(wellInside(width), x),
      y: into(wellInside(height, this.#covered.foot), y),
    };
    return viewPointToHost(nearest, rect, zoom);
  }

  #tellMagnified(): void {
    const isMagnified = isZoomed(this.zoom.get());
    if (!this.#isHeld && isMagnified !== this.isMagnified.get()) this.isMagnified.set(isMagnified);
  }

  #layOut(): void {
    this.place.set(computeRenderedRect(this.#view, this.frame.get(), this.#fit));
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
    const pointer = this.#pointer;
    if (pointer && isSeen(pointer, rect, zoom)) return hostToViewPoint(pointer, rect, zoom);
    return { x: width / 2, y: height / 2 };
  }
}

function isSeen(place: Point, rect: RenderedRect, zoom: ZoomState): boolean {
  const { x, y } = hostToViewPoint(place, rect, zoom);
  const { width, height } = rect.view;
  // At the very edge, the sums are not exact.
  return x > -1 && y > -1 && x < width + 1 && y < height + 1;
}
