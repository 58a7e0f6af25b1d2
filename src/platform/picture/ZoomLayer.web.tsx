// A layer that is magnified and moved without being drawn again.
import { useLayoutEffect, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import type { ZoomSource } from './zoom';

/**
 * Writes each zoom straight into the inner element's style, so React renders nothing for it; the
 * outer view keeps its place and takes the caller's props.
 */
export function ZoomLayer({ zoom, children, ...props }: ViewProps & { zoom: ZoomSource }) {
  const layer = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const follow = () => {
      const { scale, tx, ty } = zoom.get();
      if (layer.current) {
        // Moving comes before scaling, so tx and ty stay in unzoomed pixels.
        layer.current.style.transform = `translate(${tx}px, ${ty}px) scale(${scale})`;
      }
    };
    follow();
    return zoom.subscribe(follow);
  }, [zoom]);
  return (
    <View {...props}>
      <div ref={layer} style={{ position: 'absolute', inset: 0, transformOrigin: '0 0' }}>
        {children}
      </div>
    </View>
  );
}
