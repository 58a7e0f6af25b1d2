import { PERSISTENT_EXPIRES_AT } from '#/webrtc/channels/AnnotationStore';
import type { AnnotationKind, AnnotationPoint } from '#/webrtc/channels/annotations';
import { annotationShapes } from './annotationShapes';

const rect = {
  view: { width: 100, height: 100 },
  frame: { w: 100, h: 100 },
  ...{ renderedW: 100, renderedH: 100, offsetX: 0, offsetY: 0 },
};

function outline(kind: AnnotationKind, ...points: AnnotationPoint[]): string | undefined {
  const annotation = { kind, points, id: 'a', color: '#fff', viewerId: 'v', ts: 0 } as const;
  const kept = { type: 'annotation', ...annotation, expiresAt: PERSISTENT_EXPIRES_AT } as const;
  return annotationShapes(kept, rect)[0]?.outline.replace(/\d+\.\d+/g, (number) =>
    String(Math.round(Number(number))),
  );
}

const corner = { x: 0.1, y: 0.2 };

test.each<[name: string, AnnotationKind, AnnotationPoint[], string | undefined]>([
  [
    'an arrow’s head lies back from its tip',
    'arrow',
    [corner, { x: 0.9, y: 0.2 }],
    'M10 20L90 20M76 28L90 20L76 12',
  ],
  [
    'a circle fills its box, drawn in any direction',
    'circle',
    [{ x: 0.3, y: 0.4 }, corner],
    'M20 20h0a10 10 0 0 1 10 10v0a10 10 0 0 1 -10 10h0a10 10 0 0 1 -10 -10v0a10 10 0 0 1 10 -10z',
  ],
  [
    'a circle without a size still shows',
    'circle',
    [corner, corner],
    'M12 20h0a2 2 0 0 1 2 2v0a2 2 0 0 1 -2 2h0a2 2 0 0 1 -2 -2v0a2 2 0 0 1 2 -2z',
  ],
  ['a touch alone is no stroke yet', 'freehand', [corner], undefined],
])('%s', (_name, kind, points, expected) => {
  expect(outline(kind, ...points)).toBe(expected);
});
