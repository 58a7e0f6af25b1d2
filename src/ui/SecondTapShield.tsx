// Catches the second tap of a double tap whose first one has changed what shows. For a moment a small
// unseen patch lies where the finger was; everywhere else the new surface answers at once.
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';
import { isLayoutRtl } from '#/platform/window/layoutDirection';
import { KEEPS_TAPS_AWAY_MS } from './wasMeant';

/** A change that comes later than this after a tap was not that tap's doing. */
const CAUSED_MS = 700;
/** Should the end of a caught tap never be heard of. */
const LONGEST_TAP_MS = 1000;
/** How far from the first tap a second one may land. */
const REACH = 40;

/** In points from the window's top left corner. */
type Place = { x: number; y: number };

let lastTap: (Place & { at: number }) | null = null;
const shielded = new Store<Place | null>(null);
const lifting = new Timer();

/** The root of the app tells of every finger that lifts. */
export function noteTap(x: number, y: number): void {
  lastTap = { x, y, at: performance.now() };
}

function keepFor(milliseconds: number): void {
  lifting.start(milliseconds, () => shielded.set(null));
}

function raise(): void {
  if (!lastTap || performance.now() - lastTap.at > CAUSED_MS) return;
  shielded.set(lastTap);
  keepFor(KEEPS_TAPS_AWAY_MS.uncovered);
}

/** For whatever takes the place of something else: raises the shield when `surface` comes, changes or
 * goes. False while nothing shows. */
export function useSecondTapShield(surface: string | boolean): void {
  useLayoutEffect(() => {
    if (surface === false) return;
    raise();
    return raise;
  }, [surface]);
}

/** Lies last in whatever fills the window: the app's root, and each layer over it. */
export function SecondTapShield() {
  const place = useSyncExternalStore(shielded.subscribe, shielded.get);
  const { width } = useWindowDimensions();
  if (!place) return null;
  const fromStart = isLayoutRtl() ? width - place.x : place.x;
  return (
    <View
      testID="second tap"
      // Android leaves out a view that shows nothing.
      collapsable={false}
      style={[styles.shield, { top: place.y - REACH, start: fromStart - REACH }]}
      onStartShouldSetResponder={() => true}
      // A browser clicks on whatever is there when the finger has lifted.
      onResponderGrant={() => keepFor(LONGEST_TAP_MS)}
      onResponderRelease={() => keepFor(KEEPS_TAPS_AWAY_MS.uncovered)}
    />
  );
}

const styles = StyleSheet.create({
  shield: { position: 'absolute', width: 2 * REACH, height: 2 * REACH },
});
