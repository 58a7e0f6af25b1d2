import type { Store } from '#/common/Store';

/** Layers are magnified about this point. */
export const TOP_LEFT_TRANSFORM_ORIGIN = [0, 0, 0];

/** How a layer is magnified and moved: a point p shows at scale × p + (tx, ty). Whoever draws the layer
 * follows the store by itself, so that a pinch redraws nothing else. */
export type ZoomSource = Store<{ scale: number; tx: number; ty: number }>;
