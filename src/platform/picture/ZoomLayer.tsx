// A layer that is magnified and moved without being drawn again.
import { useEffect, useState } from 'react';
import { Animated, type ViewProps } from 'react-native';
import { TOP_LEFT_TRANSFORM_ORIGIN, type ZoomSource } from './zoom';

/** Its changes go straight to Android's view: no layout, no rendering. */
const MOVES_ALONE = { useNativeDriver: true };

export function ZoomLayer({ zoom, style, ...props }: ViewProps & { zoom: ZoomSource }) {
  const [{ scale, tx, ty }] = useState(() => {
    const now = zoom.get();
    return {
      scale: new Animated.Value(now.scale, MOVES_ALONE),
      tx: new Animated.Value(now.tx, MOVES_ALONE),
      ty: new Animated.Value(now.ty, MOVES_ALONE),
    };
  });
  useEffect(() => {
    const follow = () => {
      const now = zoom.get();
      scale.setValue(now.scale);
      tx.setValue(now.tx);
      ty.setValue(now.ty);
    };
    follow();
    return zoom.subscribe(follow);
  }, [zoom, scale, tx, ty]);
  const transform = [{ translateX: tx }, { translateY: ty }, { scale }];
  const place = { transformOrigin: TOP_LEFT_TRANSFORM_ORIGIN, transform };
  return <Animated.View {...props} style={[style, place]} />;
}
