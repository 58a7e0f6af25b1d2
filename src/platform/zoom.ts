import type { Store } from '#/common/Store';

/** How a layer is magnified and moved: a point p shows at scale × p + (tx, ty). Whoever draws the layer
 * follows the store by itself, so that a pinch redraws nothing else. */
export type ZoomSource = Store<{ scale: number; tx: number; ty: number }>;
