// How each kind of annotation looks on the picture, in its unzoomed view points.
import type { DrawnShape } from '#/platform/picture/drawing';
import { annotationOpacity, type StoredAnnotation } from '#/webrtc/channels/AnnotationStore';
import type { Point, RenderedRect } from '../geometry/pictureRect';
import { normToBasePx } from '../geometry/pointMapping';

const THICKNESS = 3;
const HEAD_LENGTH = 16;
const HEAD_ANGLE = Math.PI / 6;
const LEAST_CIRCLE = 4;
const LASER_DOT = 14;
const LASER_HALO = 28;
const HALO_OPACITY = 0.25;

export function annotationShapes(
  annotation: StoredAnnotation,
  rect: RenderedRect,
  now = Date.now(),
): DrawnShape[] {
  const { color } = annotation;
  const opacity = annotationOpacity(annotation, now);
  const points = annotation.points.map((point) => normToBasePx(point, rect));
  const [first] = points;
  const last = points.at(-1);
  if (opacity === 0 || !first || !last) return [];
  const line = (outline: string) => [{ outline, color, opacity, thickness: THICKNESS }];

  switch (annotation.kind) {
    case 'laser':
      return [
        { outline: disc(first, LASER_HALO), color, opacity: opacity * HALO_OPACITY },
        { outline: disc(first, LASER_DOT), color, opacity },
      ];
    case 'circle':
      return points.length > 1 ? line(roundBox(first, last)) : [];
    case 'arrow':
      return points.length > 1 ? line(polyline([first, last]) + arrowHead(first, last)) : [];
    case 'freehand':
      return points.length > 1 ? line(polyline(points)) : [];
    case 'clear':
      return [];
  }
}

function polyline([start, ...others]: Point[]): string {
  return start ? `M${at(start)}${others.map((point) => `L${at(point)}`).join('')}` : '';
}

function arrowHead(from: Point, to: Point): string {
  const direction = Math.atan2(to.y - from.y, to.x - from.x);
  const end = (angle: number) => ({
    x: to.x - HEAD_LENGTH * Math.cos(direction + angle),
    y: to.y - HEAD_LENGTH * Math.sin(direction + angle),
  });
  return polyline([end(-HEAD_ANGLE), to, end(HEAD_ANGLE)]);
}

/** The box between two corners, its own corners as round as it allows. */
function roundBox(one: Point, other: Point): string {
  const width = Math.max(LEAST_CIRCLE, Math.abs(other.x - one.x));
  const height = Math.max(LEAST_CIRCLE, Math.abs(other.y - one.y));
  const left = Math.min(one.x, other.x);
  const top = Math.min(one.y, other.y);
  const r = Math.min(width, height) / 2;
  const corner = (x: number, y: number) => `a${r} ${r} 0 0 1 ${x} ${y}`;
  return [
    `M${left + r} ${top}h${width - 2 * r}${corner(r, r)}`,
    `v${height - 2 * r}${corner(-r, r)}`,
    `h${2 * r - width}${corner(-r, -r)}`,
    `v${2 * r - height}${corner(r, -r)}z`,
  ].join('');
}

function disc({ x, y }: Point, across: number): string {
  const r = across / 2;
  return roundBox({ x: x - r, y: y - r }, { x: x + r, y: y + r });
}

function at({ x, y }: Point): string {
  return `${x} ${y}`;
}
