// What only a phone's own window does to what a test has rendered: it lays views out, tells of
// fingers, and shows the soft keyboard.
import { act, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, StyleSheet } from 'react-native';

type Point = { x: number; y: number };

const WINDOW = { width: 400, height: 800 };

/** Tells the views that fill their parent that they have this size. */
export async function layOut(size = WINDOW): Promise<void> {
  const filling = screen.container.queryAll(({ type, props }) => {
    const style = StyleSheet.flatten(props.style) ?? {};
    const fills = style.flex === 1 || (style.position === 'absolute' && style.top === 0);
    return type === 'View' && props.onLayout !== undefined && fills;
  });
  const event = { nativeEvent: { layout: { x: 0, y: 0, ...size } } };
  await act(() => {
    for (const view of filling) view.props.onLayout(event);
  });
}

/** The topmost area that listens to fingers. */
const touchArea = () =>
  screen.container.queryAll(({ props }) => props.onResponderStart && !props.onClick).at(-1);

/**
 * Puts a finger on the topmost area that listens to fingers. Places are the window's; `over` is the
 * corner of the view that lies under the finger just then, from which Android measures too.
 */
export async function putFinger(at: Point, over: Point = { x: 0, y: 0 }) {
  const area = touchArea();
  const tell = (handlers: string[], place: Point | null, corner: Point) => {
    const touch = place && {
      identifier: 0,
      pageX: place.x,
      pageY: place.y,
      locationX: place.x - corner.x,
      locationY: place.y - corner.y,
    };
    const nativeEvent = { ...touch, touches: touch ? [touch] : [], timestamp: performance.now() };
    return act(() => {
      for (const name of handlers) area?.props[name]?.({ nativeEvent });
    });
  };
  await tell(['onResponderGrant', 'onResponderStart'], at, over);
  return {
    moveTo: (place: Point, nowOver = over) => tell(['onResponderMove'], place, nowOver),
    lift: () => tell(['onResponderEnd', 'onResponderRelease'], null, over),
  };
}

/** Two fingers part on the same area, and magnify what it shows. */
export async function spreadFingers() {
  const area = touchArea();
  const tell = (handlers: string[], ...places: number[]) => {
    const touches = places.map((pageX, identifier) => ({ identifier, pageX, pageY: 0 }));
    const nativeEvent = { pageX: 0, pageY: 0, locationX: 0, locationY: 0, touches, timestamp: 0 };
    return act(() => {
      for (const name of handlers) area?.props[name]?.({ nativeEvent });
    });
  };
  await tell(['onResponderGrant', 'onResponderStart'], 0, 100);
  await tell(['onResponderMove'], 0, 200);
  return { lift: () => tell(['onResponderEnd', 'onResponderRelease']) };
}

/** How much of its foot the picture leaves free. */
export const roomBelowPicture = () => StyleSheet.flatten(touchArea()?.parent?.props.style)?.bottom;

/** The soft keyboard shows, this high above the navigation bar; with null, it closes. */
export async function showKeyboard(height: number | null): Promise<void> {
  const covered = height ?? 0;
  const place = { screenX: 0, screenY: WINDOW.height - covered, width: WINDOW.width };
  await act(() =>
    DeviceEventEmitter.emit(height === null ? 'keyboardDidHide' : 'keyboardDidShow', {
      endCoordinates: { ...place, height: covered },
    }),
  );
}
